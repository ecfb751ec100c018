import { useTranslation } from '@/i18n'
import { platformName } from '@/platform/device'
import { useStore } from '@/platform/store'
import { chooseConsent, crashReportsOn, telemetryConsent } from '@/services/telemetry'
import { AppText } from '@/ui'
import { Switch } from '@/ui/controls/Switch'
import { SettingsSection } from './SettingsSection'

/** Whether crashes are reported. */
export function PrivacySettings() {
  const { t } = useTranslation()
  const consent = useStore(telemetryConsent)
  return (
    <SettingsSection title={t('settings.privacy')}>
      <Switch
        testID="privacy-crash"
        label={t('settings.crashReports')}
        hint={t('settings.crashReportsHint')}
        value={crashReportsOn(consent)}
        onChange={(granted) => void chooseConsent('crash', granted)}
      />
      {platformName !== 'web' && (
        <AppText testID="privacy-native-note" size="$caption" color="$textSecondary">
          {t('settings.nativeCrashNote')}
        </AppText>
      )}
    </SettingsSection>
  )
}
