import { RECURRING_PRESETS } from '@/data/recurring/presets'
import { useTranslation } from '@/i18n'
import { AppText, InfoHint } from '@/ui'
import { ChoiceChips } from '@/ui/controls/ChoiceChips'
import { Switch } from '@/ui/controls/Switch'
import { DateRow } from '@/ui/fields/DateRow'
import { FormBlock } from '@/ui/fields/FormBlock'
import { Box, Row } from '@/ui/layer'
import type { RecurringValues } from './formModel'

/** How often, from which day on, and whether by itself. */
export function ScheduleBlocks({
  values,
  onChange,
}: {
  values: RecurringValues
  onChange: (changes: Partial<RecurringValues>) => void
}) {
  const { t, locale } = useTranslation()
  return (
    <>
      <FormBlock title={t('recurring.repeats')}>
        <ChoiceChips
          items={RECURRING_PRESETS.map((preset) => ({
            value: preset,
            label: t(`recurring.preset.${preset}`),
            testID: `recurring-preset-${preset}`,
          }))}
          value={values.preset}
          onChange={(preset) => onChange({ preset })}
        />
      </FormBlock>
      <FormBlock title={t('recurring.startDate')}>
        <DateRow value={values.start} onChange={(start) => onChange({ start })} locale={locale} />
      </FormBlock>
      <Row gap="$md" alignItems="flex-start">
        <Box flex={1} paddingTop="$md">
          <InfoHint testID="recurring-autopost-hint" text={t('recurring.autoPostHint')}>
            <AppText flexShrink={1}>{t('recurring.autoPostLabel')}</AppText>
          </InfoHint>
        </Box>
        <Switch
          testID="recurring-autopost"
          a11yLabel={t('recurring.autoPostLabel')}
          value={values.autoPost}
          onChange={(autoPost) => onChange({ autoPost })}
        />
      </Row>
    </>
  )
}
