import { mainCurrencyOf } from '@/data/money/mainCurrency'
import type { UserSettingsRecord } from '@/data/schema/records'
import { useTranslation } from '@/i18n'
import { CurrencyPicker } from '@/ui/choices/CurrencyPicker'
import { showAlert } from '@/ui/layers/alert'
import { SettingsSection } from './SettingsSection'
import { saveSettings } from './saveSettings'

/** The currency that all totals are counted in. Changing it splits the history, so it asks first. */
export function MainCurrency({ settings }: { settings: UserSettingsRecord | undefined }) {
  const { t } = useTranslation()
  const current = mainCurrencyOf(settings?.mainCurrency)

  function ask(currency: string) {
    if (!settings || currency === current) return
    showAlert(t('settings.currencyConfirmTitle', { currency }), t('settings.currencyConfirmBody'), [
      { text: t('common.cancel'), style: 'cancel' },
      {
        text: t('settings.currencyConfirmAction'),
        onPress: () => saveSettings({ mainCurrency: currency }),
      },
    ])
  }

  return (
    <SettingsSection title={t('settings.mainCurrency')}>
      <CurrencyPicker value={current} onChange={ask} />
    </SettingsSection>
  )
}
