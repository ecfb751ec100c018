import { useEffect, useRef } from 'react'
import { useWindowDimensions, type View } from 'react-native'
import { currencyExponent, SEPARATORS } from '@/core'
import { useTranslation } from '@/i18n'
import { AppText, Button } from '@/ui'
import { focusKeyboard, HOLD_FOCUS } from '@/ui/a11y/keyboardFocus'
import { pressA11y } from '@/ui/a11y/pressA11y'
import { CurrencyChipRow } from '@/ui/choices/CurrencyChipRow'
import { Box, Press } from '@/ui/layer'
import { Numpad } from '@/ui/numpad/Numpad'
import { textStyles } from '@/ui/theme/tokens'
import { PanelBody } from './BottomPanel'
import { crossText } from './crossText'
import type { EntryForm } from './useEntryForm'

/** The keypad with the amount's currency above it. */
export function AmountPanel({ form, error }: { form: EntryForm; error: string | undefined }) {
  const { t, locale } = useTranslation()
  const { entry, account, currency } = form
  // Enter finishes an amount that was typed on a real keyboard.
  const done = useRef<View>(null)
  useEffect(() => focusKeyboard(done.current), [])
  const finish = () => form.finish('amount')
  return (
    <PanelBody
      atOnce
      button={
        <Button ref={done} testID="tx-amount-done" onPress={finish}>
          {t('form.done')}
        </Button>
      }
    >
      <Box gap="$md" {...HOLD_FOCUS}>
        {entry.type !== 'transfer' && (
          <CurrencyChipRow
            value={currency ?? ''}
            accountCurrency={account?.currency}
            onChange={(code) => form.change({ amountCurrency: code })}
            onMore={() => form.show('currency')}
          />
        )}
        <Numpad
          value={entry.amount}
          onChange={form.typeAmount}
          separator={SEPARATORS[locale].decimal}
          maxFraction={currencyExponent(currency ?? '')}
          replaceOnFirstKey={form.subject.kind !== 'new' && !form.amountSeen}
          done={done}
          onDone={finish}
        />
      </Box>
      <AmountStatus form={form} error={error} />
    </PanelBody>
  )
}

const STATUS_LINES = 2

/** What is wrong with the amount, or what it takes from the account; the keypad never moves for it. */
function AmountStatus({ form, error }: { form: EntryForm; error: string | undefined }) {
  const { t, locale } = useTranslation()
  const { fontScale } = useWindowDimensions()
  const height = Math.ceil(STATUS_LINES * textStyles.bodyS.lineHeight * Math.max(1, fontScale))
  const openCross = () => form.show('cross')
  const preview = crossText(form, t, locale)
  return (
    <Box testID="tx-amount-status-slot" overflow="hidden" style={{ height }}>
      {error ? (
        <AppText
          testID="tx-amount-panel-error"
          size="$bodyS"
          color="$dangerText"
          numberOfLines={STATUS_LINES}
        >
          {error}
        </AppText>
      ) : preview ? (
        <Press
          testID="tx-cross-preview-amount"
          pressStyle={{ opacity: 0.6 }}
          onPress={openCross}
          {...pressA11y(openCross)}
        >
          <AppText size="$bodyS" color="$textSecondary" numberOfLines={STATUS_LINES}>
            {preview}
          </AppText>
        </Press>
      ) : null}
    </Box>
  )
}
