import type { TransactionRecord } from '@/data/schema/records'
import { useTranslation } from '@/i18n'
import { AppText, Money } from '@/ui'
import { Box } from '@/ui/layer'
import { transactionAmountView } from './amountView'

/** The amounts of a row, one below the other at its end. */
export function TransactionAmount({
  tx,
  table = false,
}: {
  tx: TransactionRecord
  table?: boolean
}) {
  const { t } = useTranslation()
  const { primary, secondary, stale } = transactionAmountView(tx)
  return (
    <Box alignItems="flex-end">
      <Money
        testID={`tx-amount-${tx.id}`}
        amount={primary.amount}
        currency={primary.currency}
        type={tx.type}
        signed
        size={table ? '$bodyS' : '$moneyM'}
        strong={table}
        align="end"
        wrap={table}
      />
      {secondary && (
        <Money
          testID={`tx-${secondary.kind}-${tx.id}`}
          amount={secondary.amount}
          currency={secondary.currency}
          type={tx.type}
          signed
          size="$moneyS"
        />
      )}
      {stale && (
        <AppText
          testID={`tx-original-stale-${tx.id}`}
          size="$caption"
          color="$textSecondary"
          textAlign="right"
        >
          {t('tx.originalStale')}
        </AppText>
      )}
    </Box>
  )
}
