import { useRef, useState } from 'react'
import type { View } from 'react-native'
import { clearFxRateOverride } from '@/data/rates/overrides'
import { formatDate, useDateFormatPrefs, useTranslation } from '@/i18n'
import { errorName } from '@/platform/errorText'
import { Button, ListRow } from '@/ui'
import { focusForReader } from '@/ui/a11y/a11y'
import { CustomRatePanel } from '@/ui/fields/CustomRatePanel'
import { formatFxRateInput } from '@/ui/fields/rateInput'
import { Box } from '@/ui/layer'
import { LiveNotice } from '@/ui/states/LiveNotice'
import type { FxPair } from './fxPairs'

/** A pair with its rate; pressed, it lets the user set one of their own. */
export function FxPairRow({
  pair: { key, from, to, rate },
  open,
  onOpen,
  onClose,
}: {
  pair: FxPair
  open: boolean
  onOpen: () => void
  onClose: () => void
}) {
  const { t, locale } = useTranslation()
  const prefs = useDateFormatPrefs()

  function rateText(): string {
    if (rate.kind === 'missing' || rate.kind === 'identity') return t('fx.settings.autoNone')
    const values = { from, to, rate: formatFxRateInput(rate.rate, locale) }
    return rate.kind === 'custom'
      ? t('fx.settings.custom', values)
      : t('fx.settings.auto', { ...values, date: formatDate(rate.date, 'date', prefs) })
  }

  // The editor takes the focus with it, unless that goes back to the row.
  const row = useRef<View>(null)
  function done() {
    focusForReader(row)
    onClose()
  }

  const [failed, setFailed] = useState(false)
  async function forgetOwnRate() {
    setFailed(false)
    try {
      await clearFxRateOverride(from, to)
      done()
    } catch (error) {
      console.warn('[fx] свой курс не убран', errorName(error))
      setFailed(true)
    }
  }

  return (
    <Box>
      <ListRow
        ref={row}
        testID={`fx-pair-${key}`}
        title={`${from} -> ${to}`}
        subtitle={rateText()}
        // A rate has up to 12 digits, and its day comes after them.
        subtitleLines={2}
        onPress={open ? onClose : onOpen}
      />
      {open && (
        <Box gap="$md" maxW="$formMax" paddingBottom="$md">
          <CustomRatePanel
            from={from}
            to={to}
            initial={rate.kind === 'custom' ? formatFxRateInput(rate.rate, locale) : ''}
            onDone={done}
          />
          {rate.kind === 'custom' && (
            <Button testID={`fx-pair-auto-${key}`} variant="tonal" onPress={forgetOwnRate}>
              {t('fx.settings.useAuto')}
            </Button>
          )}
          <LiveNotice
            testID={`fx-pair-failed-${key}`}
            text={failed ? t('fx.custom.failed') : null}
          />
        </Box>
      )}
    </Box>
  )
}
