import { type Ref, useState } from 'react'
import { formatMoney, type RateResolution, type RateString } from '@/core'
import { rateRefusalText } from '@/data/money/rateInputs'
import type { AccountRecord } from '@/data/schema/records'
import { formatDate, useDateFormatPrefs, useTranslation } from '@/i18n'
import { AppText, Button, Card, LiveRegion, Notice } from '@/ui'
import { Buttons } from '@/ui/controls/Buttons'
import { CustomRatePanel, type OwnRate } from '@/ui/fields/CustomRatePanel'
import { useNoRateText } from '@/ui/fields/useNoRateText'
import { Box } from '@/ui/layer'
import { initialPreview } from './initialRate'

/** Offers to count a saved opening balance in the total, at the rate of the day or one's own. */
export function InitialRatePanel({
  account,
  mainCurrency,
  rate,
  day,
  ownRate,
  onConfirm,
}: {
  account: AccountRecord
  mainCurrency: string
  rate: RateResolution
  /** The day that the rate is for. */
  day: Date
  ownRate: Ref<OwnRate>
  onConfirm: (rate: RateString) => void
}) {
  const { t } = useTranslation()
  const [confirming, setConfirming] = useState(false)
  if (rate.kind === 'missing') {
    const pair = { from: account.currency.toUpperCase(), to: mainCurrency }
    return <MissingRate pair={pair} day={day} ownRate={ownRate} />
  }
  return (
    <LiveRegion testID="account-initial-rate-compute-region">
      {confirming ? (
        <Confirmation
          account={account}
          mainCurrency={mainCurrency}
          rate={rate}
          onConfirm={onConfirm}
          onCancel={() => setConfirming(false)}
        />
      ) : (
        <Button
          testID="account-initial-rate-compute"
          variant="tonal"
          onPress={() => setConfirming(true)}
        >
          {t('fx.initial.compute')}
        </Button>
      )}
    </LiveRegion>
  )
}

function MissingRate({
  pair,
  day,
  ownRate,
}: {
  pair: { from: string; to: string }
  day: Date
  ownRate: Ref<OwnRate>
}) {
  const { t } = useTranslation()
  const noRateText = useNoRateText()
  const [setting, setSetting] = useState(false)
  return (
    <Box gap="$md">
      <AppText testID="account-initial-rate-missing" size="$bodyS" color="$textSecondary">
        {noRateText(pair, day)}
      </AppText>
      {setting ? (
        <CustomRatePanel ref={ownRate} {...pair} onDone={() => setSetting(false)} />
      ) : (
        <Button
          testID="account-initial-rate-custom"
          variant="tonal"
          onPress={() => setSetting(true)}
        >
          {t('fx.noRate.setCustom')}
        </Button>
      )}
    </Box>
  )
}

function Confirmation({
  account,
  mainCurrency,
  rate,
  onConfirm,
  onCancel,
}: {
  account: AccountRecord
  mainCurrency: string
  rate: Exclude<RateResolution, { kind: 'missing' }>
  onConfirm: (rate: RateString) => void
  onCancel: () => void
}) {
  const { t, locale } = useTranslation()
  const prefs = useDateFormatPrefs()
  const preview = initialPreview(account, mainCurrency, rate.rate)
  if (!preview.ok) {
    const text = rateRefusalText(preview.reason, mainCurrency, 'form.fxRateInvalid', t)
    return <Notice testID="account-initial-rate-invalid" tone="danger" text={text} />
  }

  const money = ({ amount, currency }: typeof preview.after) =>
    formatMoney(amount, currency, { locale })
  const figures = {
    before: preview.before ? money(preview.before) : t('fx.initial.notCounted'),
    after: money(preview.after),
  }
  return (
    <Card gap="$md">
      <AppText testID="account-initial-rate-confirm" size="$bodyS" color="$textSecondary">
        {rate.kind === 'auto'
          ? t('fx.initial.confirm', { ...figures, date: formatDate(rate.date, 'date', prefs) })
          : t('fx.initial.confirmCustom', figures)}
      </AppText>
      <Buttons>
        <Button testID="account-initial-rate-confirm-save" onPress={() => onConfirm(rate.rate)}>
          {t('fx.initial.save')}
        </Button>
        <Button testID="account-initial-rate-confirm-cancel" variant="tonal" onPress={onCancel}>
          {t('common.cancel')}
        </Button>
      </Buttons>
    </Card>
  )
}
