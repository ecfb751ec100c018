import { formatMoney } from '@/core'
import { localOwner } from '@/data/owner/owner'
import { useDateFormatPrefs, useToday, useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import { openRecurring } from '@/shell/navigation/recurring'
import { AppText, Card, Money } from '@/ui'
import { pressA11y } from '@/ui/a11y/pressA11y'
import { CategoryLabel } from '@/ui/choices/CategoryLabel'
import { Box, type ColorToken, Press, Row } from '@/ui/layer'
import { AmountRow } from '@/ui/lists/AmountRow'
import { Table, type TableColumn, TableHeader, TableRow } from '@/ui/lists/Table'
import { borderWidth } from '@/ui/theme/tokens'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import type { TemplateRow } from './listRows'
import { type RecurringGroup, toneOf } from './model'
import { RecurringPending } from './RecurringPending'
import { nextRunText } from './rowText'

type Group = RecurringGroup<TemplateRow>
type ListedRow = Group['rows'][number]

const COLORS = {
  income: '$successText',
  expense: '$dangerText',
  contribution: '$transferText',
} as const satisfies Record<Group['kind'], ColorToken>

/** The groups as cards on phones, as one table in the wide layout. */
export function RecurringGroups({ groups }: { groups: readonly Group[] }) {
  const { t } = useTranslation()
  const wide = useWideWeb()
  if (!wide) {
    return groups.map((group) => (
      <Card key={group.kind} testID={`recurring-group-${group.kind}`} gap="$md">
        <GroupHeader group={group} />
        {group.rows.map((row) => (
          <CardRow key={row.template.id} row={row} />
        ))}
      </Card>
    ))
  }
  const columns = COLUMNS.map(({ key, ...column }) => ({
    ...column,
    key,
    title: t(`recurring.table.${key}`),
  }))
  return (
    <Table testID="recurring-table">
      <TableHeader columns={columns} />
      {groups.map((group) => (
        <Box key={group.kind} testID={`recurring-group-${group.kind}`}>
          <GroupHeader group={group} />
          {group.rows.map((row) => (
            <WideRow key={row.template.id} row={row} />
          ))}
        </Box>
      ))}
    </Table>
  )
}

const COLUMNS = [
  { key: 'name', flex: 3 },
  { key: 'account', flex: 2 },
  { key: 'amount', flex: 2, numeric: true },
] as const satisfies Omit<TableColumn, 'title'>[]

/** What a group does to the budget, and what it will come to. */
function GroupHeader({ group: { kind, total } }: { group: Group }) {
  const { t, locale } = useTranslation()
  const wide = useWideWeb()
  const window = total && [
    t('recurring.window'),
    total.missing > 0 && t('recurring.noRate', { count: total.missing }),
  ]
  return (
    <Row
      testID={`recurring-group-header-${kind}`}
      role="heading"
      aria-level={2}
      flexWrap="wrap"
      alignItems="baseline"
      columnGap="$md"
      {...(wide && { px: '$md', py: '$sm', bg: '$surfaceAlt' })}
    >
      <AppText size="$label" color={COLORS[kind]} flexGrow={1}>
        {t(`recurring.group.${kind}`)}
      </AppText>
      {total && window && (
        <Box
          alignItems="flex-end"
          {...(wide && { flexDirection: 'row-reverse', alignItems: 'baseline', gap: '$sm' })}
        >
          <AppText
            testID={`recurring-group-total-${kind}`}
            family="$mono"
            size="$moneyM"
            color={COLORS[kind]}
          >
            {t('recurring.approx', {
              amount: formatMoney(total.amount, total.currency, { locale }),
            })}
          </AppText>
          <AppText size="$caption" color="$textSecondary">
            {window.filter(Boolean).join(' · ')}
          </AppText>
        </Box>
      )}
    </Row>
  )
}

function CardRow({ row }: { row: ListedRow }) {
  const { id } = row.template
  const edit = () => openRecurring(id)
  return (
    <Box gap="$sm" borderTopWidth={borderWidth.hairline} borderTopColor="$hairline">
      <Press
        testID={`recurring-row-${id}`}
        paddingTop="$md"
        gap="$xs"
        pressStyle={{ opacity: 0.6 }}
        onPress={edit}
        {...pressA11y(edit)}
      >
        <AmountRow alignItems="flex-start" label={<Label row={row} />}>
          <Amount row={row} />
        </AmountRow>
        <Details row={row} account={row.account} />
      </Press>
      <Pending row={row} />
    </Box>
  )
}

function WideRow({ row }: { row: ListedRow }) {
  const { id } = row.template
  return (
    <>
      <TableRow
        testID={`recurring-row-${id}`}
        columns={COLUMNS}
        cells={{
          name: (
            <>
              <Label row={row} />
              <Details row={row} />
            </>
          ),
          account: (
            <AppText testID={`recurring-account-${id}`} size="$bodyS" numberOfLines={1}>
              {row.account}
            </AppText>
          ),
          amount: <Amount row={row} />,
        }}
        onPress={() => openRecurring(id)}
      />
      <Box px="$md" paddingBottom={row.pending ? '$sm' : undefined}>
        <Pending row={row} />
      </Box>
    </>
  )
}

const Label = ({ row: { template, title, icon } }: { row: ListedRow }) => (
  <CategoryLabel
    testID={`recurring-label-${template.id}`}
    name={title}
    icon={icon}
    type={template.type}
  />
)

/** The amount as it leaves or reaches the account, and what that is in the account's currency. */
function Amount({ row: { template, approx } }: { row: ListedRow }) {
  const { t, locale } = useTranslation()
  const { id, type, amount, currency } = template
  return (
    <Box alignItems="flex-end">
      <Money
        amount={amount}
        currency={currency}
        // A contribution leaves its account as an expense does.
        type={type === 'income' ? 'income' : 'expense'}
        tone={toneOf(type)}
        signed
        strong
      />
      {approx && (
        <AppText
          testID={`recurring-approx-${id}`}
          family="$mono"
          size="$moneyS"
          color="$textSecondary"
        >
          {t('recurring.approx', {
            amount: formatMoney(approx.amount, approx.currency, { locale }),
          })}
        </AppText>
      )}
    </Box>
  )
}

/** When a template is due next, how often, on which account, and whether it posts. */
function Details({ row, account }: { row: ListedRow; account?: string | undefined }) {
  const { t } = useTranslation()
  const { template, shownDate, frequency, state } = row
  const nextRun = nextRunText(shownDate, useToday(), useDateFormatPrefs())
  const facts = [nextRun, frequency, account].filter(Boolean).map((fact) => `${fact} · `)
  return (
    <AppText
      testID={`recurring-details-${template.id}`}
      size="$bodyS"
      color="$textSecondary"
      numberOfLines={2}
    >
      {facts}
      <AppText
        testID={`recurring-state-${template.id}`}
        size="$bodyS"
        color={state.warning ? '$warningText' : '$textSecondary'}
      >
        {t(state.text)}
      </AppText>
    </AppText>
  )
}

function Pending({ row }: { row: ListedRow }) {
  const prefs = useDateFormatPrefs()
  const today = useToday()
  const owner = useStore(localOwner)
  const { template, title, pending, unavailable } = row
  if (!pending) return null
  return (
    <RecurringPending
      templateId={template.id}
      title={title}
      pending={pending}
      dateText={nextRunText(pending.day, today, prefs)}
      canAct={template.userId === owner && !unavailable}
    />
  )
}
