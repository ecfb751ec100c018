import { dateFormatSchema } from '@/core'
import type { UserSettingsRecord } from '@/data/schema/records'
import {
  datePatternOf,
  defaultDatePrefs,
  formatColumnsOf,
  formatDate,
  useToday,
  useTranslation,
} from '@/i18n'
import { SegmentedControl } from '@/ui'
import { ChoiceChips } from '@/ui/controls/ChoiceChips'
import { TitledGroup } from '@/ui/fields/TitledGroup'
import { SettingsSection } from './SettingsSection'
import { saveSettings } from './saveSettings'

/** Each in its own language, for those who can't read the current one. */
const LANGUAGES = [
  ['ru', 'Русский'],
  ['en', 'English'],
] as const
const TIME_FORMATS = ['24', '12'] as const
const WEEK_STARTS = ['monday', 'sunday'] as const

/** The language, and how dates and times look; there is nothing to press until they are read. */
export function FormatSettings({ settings }: { settings: UserSettingsRecord | undefined }) {
  const { t, locale } = useTranslation()
  const today = useToday()
  const chosen = settings && formatColumnsOf(settings)
  const disabled = !settings
  return (
    <SettingsSection title={t('settings.formats')}>
      <TitledGroup title={t('settings.language')}>
        <ChoiceChips
          items={LANGUAGES.map(([code, name]) => ({
            value: code,
            label: name,
            testID: `locale-${code}`,
          }))}
          value={settings?.locale}
          disabled={disabled}
          onChange={(code) => saveSettings({ locale: code })}
        />
      </TitledGroup>
      <TitledGroup title={t('settings.timeFormat')}>
        <SegmentedControl
          items={TIME_FORMATS.map((value) => ({
            value,
            label: t(`settings.timeFormatOption.${value}`),
            testID: `time-format-${value}`,
          }))}
          value={chosen?.timeFormat ?? null}
          disabled={disabled}
          onChange={(timeFormat) => saveSettings({ timeFormat })}
        />
      </TitledGroup>
      <TitledGroup title={t('settings.dateFormat')}>
        <ChoiceChips
          items={dateFormatSchema.options.map((dateFormat) => ({
            value: dateFormat,
            label:
              dateFormat === 'auto'
                ? t('settings.dateFormatAuto', {
                    example: formatDate(today, 'date', defaultDatePrefs(locale)),
                  })
                : datePatternOf({ locale, dateFormat }),
            testID: `date-format-${dateFormat}`,
          }))}
          value={chosen?.dateFormat}
          disabled={disabled}
          onChange={(dateFormat) => saveSettings({ dateFormat })}
        />
      </TitledGroup>
      <TitledGroup title={t('settings.weekStart')}>
        <SegmentedControl
          items={WEEK_STARTS.map((value) => ({
            value,
            label: t(`settings.weekStartOption.${value}`),
            testID: `week-start-${value}`,
          }))}
          value={chosen?.weekStart ?? null}
          disabled={disabled}
          onChange={(weekStart) => saveSettings({ weekStart })}
        />
      </TitledGroup>
    </SettingsSection>
  )
}
