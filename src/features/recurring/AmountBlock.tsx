import { useState } from 'react'
import { formatMoney } from '@/core'
import { useCurrentRates } from '@/data/rates/useCurrentRates'
import type { AccountRecord } from '@/data/schema/records'
import { useTranslation } from '@/i18n'
import { AppText, MoneyField } from '@/ui'
import { CurrencyChipRow } from '@/ui/choices/CurrencyChipRow'
import { CurrencySearch } from '@/ui/choices/CurrencySearch'
import { parseAmount } from '@/ui/fields/typedAmount'
import { Box } from '@/ui/layer'
import { amountCurrency, type RecurringValues } from './formModel'
import { inAccountCurrency } from './model'

/** The amount with its currency, and what it comes to in the account's. */
export function AmountBlock({
  values,
  account,
  onChange,
  onSubmit,
  error,
}: {
  values: RecurringValues
  account: AccountRecord | undefined
  onChange: (changes: Partial<RecurringValues>) => void
  onSubmit: () => void
  error: string | undefined
}) {
  const { t, locale } = useTranslation()
  const [searching, setSearching] = useState(false)
  const rates = useCurrentRates()
  const currency = amountCurrency(values, account) ?? ''
  const typed = parseAmount(values.amount, currency)
  const approx =
    typed.ok &&
    rates.status === 'ready' &&
    inAccountCurrency({ amount: typed.amount, currency }, account?.currency, rates.value)
  const pick = (code: string) => {
    onChange({ currency: code })
    setSearching(false)
  }
  return (
    <Box gap="$sm">
      <MoneyField
        testID="recurring-amount"
        label={t('recurring.amount')}
        currency={currency}
        fontSize="$moneyL"
        placeholder="0"
        value={values.amount}
        onChangeValue={(amount) => onChange({ amount })}
        onSubmitEditing={onSubmit}
        error={error}
      />
      {values.type !== 'contribution' && (
        <CurrencyChipRow
          value={currency}
          accountCurrency={account?.currency}
          onChange={pick}
          onMore={() => setSearching(!searching)}
        />
      )}
      {searching && <CurrencySearch value={currency} onChange={pick} />}
      {approx && (
        <AppText testID="recurring-approx" size="$bodyS" color="$textSecondary">
          {t('recurring.approx', {
            amount: formatMoney(approx.amount, approx.currency, { locale }),
          })}
        </AppText>
      )}
    </Box>
  )
}
