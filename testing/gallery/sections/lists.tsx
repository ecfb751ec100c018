/*
 * Shows the ways to list things: tiles with figures, a list grouped by day, and a table. The day
 * list and the table tell the same story with the same amounts, so the narrow and the wide form
 * can be compared. Amounts go through one helper to look alike. The figures are plain samples, and
 * nothing here adds them up.
 */
import Lock from 'lucide-react-native/icons/lock'
import { CategoryLabel } from '@/ui/choices/CategoryLabel'
import { Button } from '@/ui/controls/Button'
import { Box, Row } from '@/ui/layer'
import { DayHeading, DayList, DayRow } from '@/ui/lists/DayList'
import { ListRow } from '@/ui/lists/ListRow'
import { StatTile } from '@/ui/lists/StatTile'
import { Table, TableGroupRow, TableHeader, TableRow } from '@/ui/lists/Table'
import { Tile } from '@/ui/lists/Tile'
import { ExcludedRowsNote } from '@/ui/states/ExcludedRowsNote'
import { Money } from '@/ui/text/Money'
import type { Section } from '../Gallery'

const nothing = () => {}
const EDIT = 'Edit'
const CASH = 'Cash'

/**
 * A plain function that returns an element, used for single rows and for totals alike, so both
 * have the same currency, sign and size.
 */
const expense = (amount: number) => (
  <Money amount={amount} currency="EUR" type="expense" signed size="$moneyM" />
)

/**
 * The keys tie the columns to the cells of a row: a cell appears under the column whose key it
 * carries, so a renamed key has to be changed in both. The flex values share the width 3 : 2 : 2,
 * which gives the description three sevenths. The const assertion keeps the keys as literal types.
 */
const COLUMNS = [
  { key: 'what', title: 'Description', flex: 3 },
  { key: 'account', title: 'Account', flex: 2 },
  { key: 'amount', title: 'Amount', flex: 2, numeric: true },
] as const

/**
 * Totals are written by hand and must match their rows: 4230 and 1200 make the 5430 shown for
 * today, in the day list and in the table. Some parts are left out on purpose to show the optional
 * cases: yesterday's heading has no total, the coffee row in the table has no account cell, and
 * the rows without onPress stand beside others that have one.
 */
export const lists: readonly Section[] = [
  {
    name: 'tiles',
    content: (
      <Box gap="$md">
        <Row gap="$sm">
          <StatTile label="Spent" testID="spent">
            <Money amount={84250} currency="EUR" size="$moneyL" fit />
          </StatTile>
          <StatTile
            label="Limit"
            testID="limit"
            labelAction={
              <Button variant="text" density="dense" onPress={nothing}>
                {EDIT}
              </Button>
            }
          >
            <Money amount={120000} currency="EUR" size="$moneyL" fit />
          </StatTile>
        </Row>
        <Row gap="$sm">
          <StatTile label="Per day" tone="hero">
            <Money amount={2310} currency="EUR" size="$moneyL" fit />
          </StatTile>
          <StatTile label="Income" tone="alt">
            <Money amount={310000} currency="EUR" type="income" />
          </StatTile>
        </Row>
        <Row gap="$sm">
          <Tile icon={Lock} />
          <Tile icon={Lock} tone="transfer" />
          <Tile icon={Lock} tone="income" />
          <Tile icon={Lock} tone="planned" />
        </Row>
        <ExcludedRowsNote count={2} />
      </Box>
    ),
  },
  {
    name: 'day list',
    content: (
      <DayList>
        <DayHeading date="Today, December 17" total={expense(5430)} />
        <DayRow first>
          <ListRow title="Groceries" subtitle="Cash" right={expense(4230)} onPress={nothing} />
        </DayRow>
        <DayRow first={false}>
          <ListRow title="Coffee" subtitle="Everyday card" right={expense(1200)} />
        </DayRow>
        <DayHeading date="Yesterday, December 16" />
        <DayRow first>
          <ListRow title="Rent" subtitle="Everyday card" right={expense(65000)} />
        </DayRow>
      </DayList>
    ),
  },
  {
    name: 'table',
    content: (
      <Table>
        <TableHeader columns={COLUMNS} />
        <TableGroupRow title="Today" total={expense(5430)} />
        <TableRow
          testID="table-row"
          columns={COLUMNS}
          onPress={nothing}
          cells={{
            what: <CategoryLabel name="Groceries" icon="shopping-basket" size="$bodyS" />,
            account: <CategoryLabel.Name size="$bodyS">{CASH}</CategoryLabel.Name>,
            amount: expense(4230),
          }}
        />
        <TableRow
          columns={COLUMNS}
          cells={{
            what: <CategoryLabel name="Coffee on the way to work" icon="coffee" size="$bodyS" />,
            amount: expense(1200),
          }}
        />
      </Table>
    ),
  },
]
