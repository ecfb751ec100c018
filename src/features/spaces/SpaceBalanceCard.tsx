import { useMemo } from 'react'
import { accountsQuery } from '@/data/access/accounts'
import { transactionsQuery } from '@/data/access/transactions'
import { all } from '@/data/live/load'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { dashboardFigures } from '@/data/money/balances'
import { mainCurrencyOf } from '@/data/money/mainCurrency'
import type { AccountRecord, SpaceRecord, TransactionRecord } from '@/data/schema/records'
import type { Scope } from '@/data/scope/scope'
import { useTranslation } from '@/i18n'
import { openContribute } from '@/shell/navigation/space'
import { AppText, Button, Card, Money, QueryState, SkeletonText } from '@/ui'
import { Row } from '@/ui/layer'
import { hyphenationProps } from '@/ui/text/hyphenation'

/** What the shared budget holds, whichever budget is open. */
export function SpaceBalanceCard({
  space,
  contribute = true,
}: {
  space: SpaceRecord
  /** Whether the card leads to a contribution. */
  contribute?: boolean
}) {
  const { t } = useTranslation()
  const scope: Scope = { kind: 'space', spaceId: space.id }
  const load = all(
    useScopedQuery(accountsQuery.list, scope),
    useScopedQuery(transactionsQuery.list, scope),
  )
  return (
    <Card testID="space-balance" gap="$sm">
      <Row alignItems="center" justifyContent="space-between" gap="$md">
        <AppText
          size="$label"
          color="$textSecondary"
          flexShrink={1}
          minWidth={0}
          role="heading"
          aria-level={2}
          {...hyphenationProps()}
        >
          {space.name}
        </AppText>
        {contribute && (
          <Button testID="space-contribute" variant="tonal" onPress={openContribute}>
            {t('space.contribute')}
          </Button>
        )}
      </Row>
      {load.status === 'ready' ? (
        <Total accounts={load.value[0]} transactions={load.value[1]} currency={space.currency} />
      ) : load.status === 'loading' ? (
        <SkeletonText size="$moneyL" />
      ) : (
        <QueryState state={load} />
      )}
    </Card>
  )
}

function Total({
  accounts,
  transactions,
  currency,
}: {
  accounts: readonly AccountRecord[]
  transactions: readonly TransactionRecord[]
  currency: string
}) {
  const { t } = useTranslation()
  const total = useMemo(
    () => dashboardFigures(accounts, transactions, mainCurrencyOf(currency)).total,
    [accounts, transactions, currency],
  )
  if (total === null) return <AppText color="$textSecondary">{t('state.notComputed')}</AppText>
  return <Money amount={total} currency={currency} size="$moneyL" strong />
}
