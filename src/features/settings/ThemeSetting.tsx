import { useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import { SegmentedControl } from '@/ui'
import {
  chooseThemePreference,
  THEME_PREFERENCES,
  themePreference,
} from '@/ui/theme/themePreference'
import { SettingsSection } from './SettingsSection'

export function ThemeSetting() {
  const { t } = useTranslation()
  return (
    <SettingsSection title={t('settings.theme')}>
      <SegmentedControl
        items={THEME_PREFERENCES.map((value) => ({
          value,
          label: t(`settings.themeOption.${value}`),
          testID: `theme-${value}`,
        }))}
        value={useStore(themePreference)}
        onChange={chooseThemePreference}
      />
    </SettingsSection>
  )
}
