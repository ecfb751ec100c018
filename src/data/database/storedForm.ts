import {
  type AggregateFunctionNode,
  type BinaryOperationNode,
  ColumnNode,
  type ColumnUpdateNode,
  DefaultInsertValueNode,
  FunctionNode,
  type IdentifierNode,
  type InsertQueryNode,
  type OperationNode,
  OperationNodeTransformer,
  OperatorNode,
  type OrderByItemNode,
  PrimitiveValueListNode,
  type QueryId,
  ReferenceNode,
  type RootOperationNode,
  ValueListNode,
  ValueNode,
  ValuesNode,
} from 'kysely'
import type { ColumnKind } from '../schema/columns'
import { columnsOfKind, sqlName, tableNamed } from '../schema/names'
import { storedValue } from '../schema/values'
import { wholeNumber } from './wholeNumber'

/** Puts a query on records into the names and values of the stored tables. */
export function storedForm(query: RootOperationNode, id: QueryId): RootOperationNode {
  const writes = query.kind === 'InsertQueryNode' || query.kind === 'UpdateQueryNode'
  return (writes ? writing : reading).transformNode(query, id)
}

const COMPARISONS = new Set(['=', '==', '!=', '<>', '<', '<=', '>', '>=', 'between'])

const syncTimestamps = columnsOfKind('syncTimestamp')
const msTimes = columnsOfKind('msTime')

class Stored extends OperationNodeTransformer {
  constructor(private readonly toStored: (value: unknown) => unknown) {
    super()
  }

  protected override transformIdentifier(node: IdentifierNode): IdentifierNode {
    return { ...node, name: sqlName(node.name) }
  }

  protected override transformValue(node: ValueNode): ValueNode {
    return { ...node, value: this.toStored(node.value) }
  }

  protected override transformPrimitiveValueList(
    node: PrimitiveValueListNode,
  ): PrimitiveValueListNode {
    return { ...node, values: node.values.map(this.toStored) }
  }

  protected override transformInsertQuery(node: InsertQueryNode, id?: QueryId): InsertQueryNode {
    return super.transformInsertQuery(withInitialValues(node), id)
  }

  protected override transformColumnUpdate(node: ColumnUpdateNode, id?: QueryId): ColumnUpdateNode {
    return super.transformColumnUpdate({ ...node, value: sameKind(node.column, node.value) }, id)
  }

  protected override transformBinaryOperation(
    node: BinaryOperationNode,
    id?: QueryId,
  ): BinaryOperationNode {
    const { leftOperand, operator, rightOperand } = node
    if (!OperatorNode.is(operator) || !COMPARISONS.has(operator.operator)) {
      return super.transformBinaryOperation(node, id)
    }
    const compared = {
      ...node,
      leftOperand: comparable(leftOperand),
      rightOperand: comparable(sameKind(leftOperand, rightOperand)),
    }
    return super.transformBinaryOperation(compared, id)
  }

  protected override transformOrderByItem(node: OrderByItemNode, id?: QueryId): OrderByItemNode {
    return super.transformOrderByItem({ ...node, orderBy: sortable(node.orderBy) }, id)
  }

  protected override transformAggregateFunction(
    node: AggregateFunctionNode,
    id?: QueryId,
  ): AggregateFunctionNode {
    return super.transformAggregateFunction(
      { ...node, aggregated: node.aggregated.map(comparable) },
      id,
    )
  }
}

const reading = new Stored((value) => storedValue(value))

/** Only written numbers need the driver's care: a comparison takes 5 and 5.0 as the same. */
const writing = new Stored((value) => {
  const stored = storedValue(value)
  return typeof stored === 'number' && Number.isInteger(stored) ? wholeNumber(stored) : stored
})

/**
 * Rows written here and rows from the service store a moment with "T" and with a space between day
 * and time. Compared as they are, 08:00 from here would come after 09:00 from there.
 */
function comparable(node: OperationNode): OperationNode {
  const name = columnName(node)
  if (name === null || !syncTimestamps.has(name)) return node
  return textFunction('replace', node, ' ', 'T')
}

/**
 * The service also leaves out the last zeros of a second: "09:00:00Z" is "09:00:00.000Z". Equal
 * moments must be equal texts, or whatever comes next in the order never gets its say.
 */
function sortable(node: OperationNode): OperationNode {
  const moment = comparable(node)
  return moment === node ? node : textFunction('rtrim', moment, 'Z0.')
}

const textFunction = (name: string, text: OperationNode, ...options: string[]): FunctionNode =>
  FunctionNode.create(name, [text, ...options.map((option) => ValueNode.createImmediate(option))])

/** A moment set or compared with a column that counts milliseconds does the same. */
function sameKind(column: OperationNode, value: OperationNode): OperationNode {
  const name = columnName(column)
  if (name === null || !msTimes.has(name) || !ValueNode.is(value)) return value
  return ValueNode.create(storedValue(value.value, 'msTime'))
}

function columnName(node: OperationNode): string | null {
  const column = ReferenceNode.is(node) ? node.column : node
  return ColumnNode.is(column) ? sqlName(column.column.name) : null
}

/** The storage knows no defaults, so every insert names all columns that have one. */
function withInitialValues(node: InsertQueryNode): InsertQueryNode {
  const table = node.into && tableNamed(sqlName(node.into.table.identifier.name))
  if (!table || !node.columns || !node.values || !ValuesNode.is(node.values)) return node

  const given = node.columns.map(({ column }) => column.name)
  const missing = Object.keys(table.columns).filter(
    (field) => table.columns[field]?.initial !== undefined && !given.includes(field),
  )
  const fields = [...given, ...missing]
  const rows = node.values.values.map((row) => {
    const values = PrimitiveValueListNode.is(row)
      ? row.values.map((value) => ValueNode.create(value))
      : row.values
    return ValueListNode.create(
      fields.map((field, index) => {
        const column = table.columns[field]
        return insertedValue(values[index], column?.initial, column?.kind)
      }),
    )
  })
  return { ...node, columns: fields.map(ColumnNode.create), values: ValuesNode.create(rows) }
}

function insertedValue(
  value: OperationNode | undefined,
  initial: unknown,
  kind: ColumnKind | undefined,
): OperationNode {
  if (!value || DefaultInsertValueNode.is(value)) return ValueNode.create(initial ?? null)
  return ValueNode.is(value) ? ValueNode.create(storedValue(value.value, kind)) : value
}
