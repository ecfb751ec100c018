import { useState } from 'react'
import { type PlainMessageKey, useTranslation } from '@/i18n'
import { platformName } from '@/platform/device'
import { useStore } from '@/platform/store'
import {
  allowCanGrantCrash,
  crashReportsOn,
  saveConsentChoice,
  type TelemetryConsent,
  telemetryConsent,
} from '@/services/telemetry'
import { AppText, Button } from '@/ui'
import { Switch } from '@/ui/controls/Switch'
import { Box } from '@/ui/layer'
import { AuthScreen } from '@/ui/page/AuthScreen'
import { openPrivacyPolicy } from '../navigation/legal'

/** Only phones can report crashes of the system layer, so a browser has less to explain. */
const ALLOW_TEXTS =
  platformName === 'web'
    ? ({ label: 'consent.allowWebA11y', note: 'consent.webNote' } as const)
    : ({ label: 'consent.allowNativeA11y', note: 'consent.nativeNote' } as const)

/** Asks once, before the app opens, whether crashes may be reported. */
export function ConsentScreen() {
  const { t, language } = useTranslation()
  const consent = useStore(telemetryConsent)
  const [customizing, setCustomizing] = useState(false)
  return (
    <AuthScreen testID="consent-screen" title={t('consent.title')}>
      <AppText color="$textSecondary">{t('consent.body')}</AppText>
      <AppText color="$textSecondary">{t(crashNoteKey(consent, customizing))}</AppText>
      {customizing ? (
        <CrashChoice startsOn={crashReportsOn(consent)} />
      ) : (
        <QuickChoice
          canGrantCrash={allowCanGrantCrash(consent)}
          onCustomize={() => setCustomizing(true)}
        />
      )}
      <Button variant="text" testID="consent-policy" onPress={() => openPrivacyPolicy(language)}>
        {t('legal.privacyPolicy')}
      </Button>
    </AuthScreen>
  )
}

/** What is true of crash reports now, whatever the switch below it says. */
function crashNoteKey(consent: TelemetryConsent, customizing: boolean): PlainMessageKey {
  if (crashReportsOn(consent)) return 'consent.crashNote'
  if (!customizing && allowCanGrantCrash(consent)) return 'consent.crashNoteOffAllow'
  return 'consent.crashNoteOff'
}

function QuickChoice({
  canGrantCrash,
  onCustomize,
}: {
  canGrantCrash: boolean
  onCustomize: () => void
}) {
  const { t } = useTranslation()
  return (
    <Box gap="$md">
      <Button
        testID="consent-allow"
        aria-label={canGrantCrash ? t(ALLOW_TEXTS.label) : undefined}
        onPress={() => saveConsentChoice({ usage: false, ...(canGrantCrash && { crash: true }) })}
      >
        {t('consent.allow')}
      </Button>
      {canGrantCrash && (
        <AppText testID="consent-native-note" size="$caption" color="$textSecondary">
          {t(ALLOW_TEXTS.note)}
        </AppText>
      )}
      <Button
        variant="outline"
        testID="consent-not-now"
        onPress={() => saveConsentChoice({ usage: false })}
      >
        {t('consent.notNow')}
      </Button>
      <Button variant="text" testID="consent-customize" onPress={onCustomize}>
        {t('consent.customize')}
      </Button>
    </Box>
  )
}

/** The switch starts as things are; only a choice of the user's own is stored. */
function CrashChoice({ startsOn }: { startsOn: boolean }) {
  const { t } = useTranslation()
  const [chosen, setChosen] = useState<boolean | null>(null)
  const save = () => saveConsentChoice({ usage: false, ...(chosen !== null && { crash: chosen }) })
  return (
    <Box gap="$md">
      {platformName !== 'web' && (
        <AppText testID="consent-native-switches-note" color="$textSecondary">
          {t('settings.nativeCrashNote')}
        </AppText>
      )}
      <Switch
        testID="consent-crash"
        label={t('settings.crashReports')}
        hint={t('settings.crashReportsHint')}
        value={chosen ?? startsOn}
        onChange={setChosen}
      />
      <Button testID="consent-save" onPress={save}>
        {t('consent.save')}
      </Button>
    </Box>
  )
}
