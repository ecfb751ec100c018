import {
  AggregateFunctionNode,
  AliasNode,
  ColumnNode,
  DeleteQueryNode,
  FunctionNode,
  IdentifierNode,
  InsertQueryNode,
  type OperationNode,
  ReferenceNode,
  type ReturningNode,
  SelectAllNode,
  SelectQueryNode,
  TableNode,
  UpdateQueryNode,
} from 'kysely'
import type { ColumnKind } from '../schema/columns'
import { kindsOf } from '../schema/names'

/** How each named column of a result is stored; what is not in it is taken as it comes. */
export type Output = ReadonlyMap<string, ColumnKind>

/** What a query reads from: each table or subquery under the name that the query gives it. */
type Sources = Map<string, Output>

const NOTHING: Output = new Map()

/** Finds out which stored columns a query gives back, so that its rows can be read as records. */
export function outputOf(query: OperationNode): Output {
  if (SelectQueryNode.is(query)) {
    const from = [...(query.from?.froms ?? []), ...(query.joins ?? []).map((join) => join.table)]
    return selected(query.selections ?? [], sourcesOf(from, namedQueries(query)))
  }
  if (InsertQueryNode.is(query)) return returned(query.returning, query.into)
  if (UpdateQueryNode.is(query)) return returned(query.returning, query.table)
  if (DeleteQueryNode.is(query)) return returned(query.returning, query.from.froms[0])
  return NOTHING
}

function returned(returning: ReturningNode | undefined, table: OperationNode | undefined): Output {
  return returning && table ? selected(returning.selections, sourcesOf([table])) : NOTHING
}

/** The subqueries that a query names up front, in its "with". */
const namedQueries = (query: SelectQueryNode): Sources =>
  new Map(
    query.with?.expressions.map(({ name, expression }) => [
      name.table.table.identifier.name,
      outputOf(expression),
    ]),
  )

function sourcesOf(nodes: readonly OperationNode[], named: Sources = new Map()): Sources {
  const sources: Sources = new Map()
  for (const node of nodes) {
    const source = AliasNode.is(node) ? node.node : node
    const table = TableNode.is(source) ? source.table.identifier.name : null
    const name = AliasNode.is(node) ? nameOf(node.alias) : table
    const output = table === null ? outputOf(source) : (named.get(table) ?? kindsOf(table))
    if (name !== null) sources.set(name, output ?? NOTHING)
  }
  return sources
}

function selected(
  selections: readonly { readonly selection: OperationNode }[],
  sources: Sources,
): Output {
  const output = new Map<string, ColumnKind>()
  for (const { selection } of selections) {
    if (SelectAllNode.is(selection)) addAll(output, ...sources.values())
    else if (ReferenceNode.is(selection) && SelectAllNode.is(selection.column)) {
      addAll(output, sourceOf(selection, sources))
    } else {
      const name = AliasNode.is(selection) ? nameOf(selection.alias) : nameOf(selection)
      const kind = kindOf(AliasNode.is(selection) ? selection.node : selection, sources)
      if (name !== null && kind) output.set(name, kind)
    }
  }
  return output
}

function addAll(output: Map<string, ColumnKind>, ...sources: Output[]): void {
  for (const source of sources) {
    for (const [name, kind] of source) output.set(name, kind)
  }
}

/** The kind of a value that a query selects, if it is a stored one: also the first or last of many. */
function kindOf(node: OperationNode, sources: Sources): ColumnKind | undefined {
  // The latest of some moments is a moment; to be compared, they have been put through "replace".
  if (AggregateFunctionNode.is(node)) {
    const [value] = node.aggregated
    return value && /^(min|max)$/i.test(node.func) ? kindOf(value, sources) : undefined
  }
  if (FunctionNode.is(node)) {
    const [value] = node.arguments
    return value && node.func === 'replace' ? kindOf(value, sources) : undefined
  }
  if (SelectQueryNode.is(node)) return outputOf(node).values().next().value
  const name = nameOf(node)
  if (name === null) return undefined
  if (ReferenceNode.is(node) && node.table) return sourceOf(node, sources).get(name)
  for (const source of sources.values()) {
    const kind = source.get(name)
    if (kind) return kind
  }
  return undefined
}

const sourceOf = (node: ReferenceNode, sources: Sources): Output =>
  (node.table && sources.get(node.table.table.identifier.name)) ?? NOTHING

function nameOf(node: OperationNode): string | null {
  if (IdentifierNode.is(node)) return node.name
  if (ColumnNode.is(node)) return node.column.name
  if (ReferenceNode.is(node) && ColumnNode.is(node.column)) return node.column.column.name
  return null
}
