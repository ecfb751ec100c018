import { useTranslation } from '@/i18n'
import { AppText, Button, MoneyField } from '@/ui'
import { RateField } from '@/ui/fields/RateField'
import { formatFxRateInput } from '@/ui/fields/rateInput'
import { PanelBody } from './BottomPanel'
import { crossFields } from './crossInput'
import { crossText } from './crossText'
import type { CurrencyPair } from './currencyPair'
import type { EntryForm } from './useEntryForm'

/** Takes the rate of an amount in another currency, or what the account was charged for it. */
export function CrossPanel({
  form,
  pair,
  error,
}: {
  form: EntryForm
  pair: CurrencyPair
  error: string | undefined
}) {
  const { t, locale } = useTranslation()
  const { entry, crossTerms, crossPreview } = form
  const fields = crossFields(entry.cross, pair, crossTerms, crossPreview, locale)
  const preview = crossText(form, t, locale)
  const isIncome = entry.type === 'income'
  return (
    <PanelBody
      button={
        <Button testID="tx-cross-done" onPress={() => form.finish('cross')}>
          {t('form.done')}
        </Button>
      }
    >
      <RateField
        testID="tx-cross-rate-input"
        label={t('form.cross.rate', pair)}
        autoFocus
        placeholder={crossPreview ? formatFxRateInput(crossPreview.rate, locale) : undefined}
        value={fields.rate}
        onChangeText={(text) => form.change({ cross: { by: 'rate', text, pair } })}
        onSubmitEditing={() => form.finish('cross')}
      />
      <MoneyField
        testID="tx-cross-debited-input"
        label={t(isIncome ? 'form.cross.credited' : 'form.cross.debited', { to: pair.to })}
        currency={pair.to}
        placeholder={crossPreview?.debited}
        value={fields.debited}
        onChangeValue={(text) => form.change({ cross: { by: 'debited', text, pair } })}
        onSubmitEditing={() => form.finish('cross')}
      />
      {preview ? (
        <AppText testID="tx-cross-preview" size="$bodyS" color="$textSecondary">
          {preview}
        </AppText>
      ) : (
        fields.rate === '' &&
        fields.debited === '' && (
          <AppText testID="tx-cross-no-rate" size="$bodyS" color="$textSecondary">
            {t('form.cross.noRate', pair)}
          </AppText>
        )
      )}
      {error && (
        <AppText testID="tx-cross-panel-error" size="$bodyS" color="$dangerText">
          {error}
        </AppText>
      )}
    </PanelBody>
  )
}
