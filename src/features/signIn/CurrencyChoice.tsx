import { useTranslation } from '@/i18n'
import { AppText } from '@/ui'
import { CurrencyPicker } from '@/ui/choices/CurrencyPicker'
import { FormBlock } from '@/ui/fields/FormBlock'
import type { useCurrencyChoice } from './useCurrencyChoice'

/** Asks what a new account is to be counted in, unless the device's records say it. */
export function CurrencyChoice({ currency }: { currency: ReturnType<typeof useCurrencyChoice> }) {
  const { t } = useTranslation()
  const { recorded, value, choose } = currency
  return (
    <FormBlock title={t('auth.mainCurrency')}>
      {recorded ? (
        <AppText testID="auth-currency-device">
          {t('auth.mainCurrencyFromDevice', { currency: recorded })}
        </AppText>
      ) : (
        <>
          <CurrencyPicker value={value} onChange={choose} />
          <AppText size="$caption" color="$textSecondary">
            {t('auth.mainCurrencyHint')}
          </AppText>
        </>
      )}
    </FormBlock>
  )
}
