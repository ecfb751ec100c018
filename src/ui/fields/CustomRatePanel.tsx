import { type Ref, useImperativeHandle, useState } from 'react'
import { parseRateInputString } from '@/core'
import { ValidationError } from '@/data/access/errors'
import { setFxRateOverride } from '@/data/rates/overrides'
import { useTranslation } from '@/i18n'
import { Button } from '../controls/Button'
import { Box } from '../layer'
import { AppText } from '../text/AppText'
import { RateField } from './RateField'
import { useSaving } from './useSaving'

/** For the form that the panel stands in: its own button must not leave a typed rate behind. */
export type OwnRate = {
  /** Saves what was typed; whether nothing stands in the way of the form any more. */
  settle: () => Promise<boolean>
}

/** Lets the user set a rate of their own: how much of `to` one unit of `from` is. */
export function CustomRatePanel({
  ref,
  from,
  to,
  initial = '',
  onDone,
}: {
  ref?: Ref<OwnRate>
  from: string
  to: string
  /** The text that the input starts with. */
  initial?: string | undefined
  onDone: () => void
}) {
  const { t } = useTranslation()
  const [text, setText] = useState(initial)
  const saving = useSaving(onDone, (failure) =>
    t(failure instanceof ValidationError ? 'form.fxRateInvalid' : 'fx.custom.failed'),
  )

  /** Whether the rate could be saved. */
  async function save(): Promise<boolean> {
    const rate = parseRateInputString(text)
    if (rate === null) {
      saving.refuse(t('form.fxRateInvalid'))
      return false
    }
    let saved = false
    await saving.save(async () => {
      await setFxRateOverride(from, to, rate)
      saved = true
    })
    return saved
  }
  useImperativeHandle(ref, () => ({
    settle: async () => text.trim() === initial.trim() || save(),
  }))

  return (
    <Box gap="$md">
      <AppText size="$bodyS" color="$textSecondary">
        {t('fx.settings.hint')}
      </AppText>
      <RateField
        testID="fx-custom-rate-input"
        label={t('fx.custom.label', { from, to })}
        autoFocus
        value={text}
        onChangeText={(typed) => {
          saving.forget()
          setText(typed)
        }}
        onSubmitEditing={save}
        error={saving.errorAt()}
      />
      <Button testID="fx-custom-rate-save" onPress={save}>
        {t('fx.custom.save')}
      </Button>
    </Box>
  )
}
