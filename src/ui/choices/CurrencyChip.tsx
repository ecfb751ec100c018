import { manualRateOnly } from '@/core'
import { useTranslation } from '@/i18n'
import { Chip } from '../controls/Chip'

/** One currency to choose, with a word where its rate has to be set by hand. */
export function CurrencyChip({
  code,
  selected,
  onPress,
  testID,
}: {
  code: string
  selected: boolean
  onPress: () => void
  testID: string
}) {
  const { t } = useTranslation()
  return (
    <Chip
      choice
      testID={testID}
      label={code}
      hint={manualRateOnly(code) ? t('form.cross.manualRate') : undefined}
      selected={selected}
      onPress={onPress}
    />
  )
}
