import { useEffect, useState } from 'react'
import { Linking } from 'react-native'
import type { PushPreferences } from '@/core'
import { useTranslation } from '@/i18n'
import { platformName } from '@/platform/device'
import { subscribeAppForeground } from '@/platform/foreground'
import { useStore } from '@/platform/store'
import { enablePush, pushPermission, refreshPushPermission } from '@/services/push'
import { closeNotifications } from '@/shell/navigation/notifications'
import { AppText, Button, Card, Skeleton } from '@/ui'
import { Switch } from '@/ui/controls/Switch'
import { Box } from '@/ui/layer'
import { RowsCard } from '@/ui/lists/LinkRow'
import { PushedScreen } from '@/ui/page/PushedScreen'
import { LiveNotice } from '@/ui/states/LiveNotice'
import { ServiceLoad } from '@/ui/states/ServiceLoad'
import { OfOneUser } from '../../identity/OfOneUser'
import { createPushPreferences, NOTIFICATION_KINDS } from './pushPreferences'

/** What the user is notified of. */
export function NotificationsScreen() {
  const { t } = useTranslation()
  const permission = useStore(pushPermission)
  useEffect(() => {
    void refreshPushPermission()
    // The user may come back from the system's settings.
    return subscribeAppForeground(refreshPushPermission)
  }, [])

  return (
    <PushedScreen
      testID="notifications"
      title={t('notifications.title')}
      onBack={closeNotifications}
    >
      {permission === 'unsupported' ? (
        <AppText testID="notifications-unsupported" color="$textSecondary">
          {t(
            platformName === 'web'
              ? 'notifications.webUnsupported'
              : 'notifications.buildUnsupported',
          )}
        </AppText>
      ) : (
        <>
          <Permission />
          <OfOneUser>
            <Preferences />
          </OfOneUser>
        </>
      )}
    </PushedScreen>
  )
}

/** Whether this phone lets the app show notifications, and how to change that. */
function Permission() {
  const { t } = useTranslation()
  const permission = useStore(pushPermission)
  if (permission === 'checking') return <Skeleton testID="notifications-permission-loading" />
  if (permission === 'granted') return null
  const blocked = permission === 'blocked'
  return (
    <Card testID="notifications-permission" gap="$md">
      <AppText>{t(blocked ? 'notifications.deniedBySystem' : 'notifications.offOnDevice')}</AppText>
      {blocked ? (
        <Button
          testID="notifications-open-settings"
          variant="tonal"
          onPress={() => Linking.openSettings()}
        >
          {t('notifications.openSystemSettings')}
        </Button>
      ) : (
        <Button testID="notifications-enable" onPress={enablePush}>
          {t('notifications.enable')}
        </Button>
      )}
    </Card>
  )
}

function Preferences() {
  const { t } = useTranslation()
  const [preferences] = useState(createPushPreferences)
  const { load, saveError } = useStore(preferences.state)
  useEffect(() => void preferences.reload(), [preferences])

  return (
    <ServiceLoad
      name="notifications"
      texts={FAILURE_TEXTS}
      load={load}
      onRetry={preferences.reload}
    >
      {(chosen) => (
        <>
          <Choices chosen={chosen} onChoose={preferences.choose} />
          <LiveNotice
            testID="notifications-save-error"
            text={
              saveError &&
              t(saveError === 'offline' ? 'notifications.needsNetwork' : 'notifications.saveFailed')
            }
          />
        </>
      )}
    </ServiceLoad>
  )
}

const FAILURE_TEXTS = {
  offline: 'notifications.needsNetwork',
  failed: 'notifications.failed',
  retry: 'notifications.retry',
} as const

function Choices({
  chosen,
  onChoose,
}: {
  chosen: PushPreferences
  onChoose: (name: keyof PushPreferences, on: boolean) => void
}) {
  const { t } = useTranslation()
  return (
    <>
      <RowsCard>
        {NOTIFICATION_KINDS.map((kind) => (
          <Box key={kind} py="$xs">
            <Switch
              testID={`notifications-kind-${kind}`}
              label={t(`notifications.kind.${kind}`)}
              value={chosen[kind]}
              onChange={(on) => onChoose(kind, on)}
            />
          </Box>
        ))}
      </RowsCard>
      <AppText size="$caption" color="$textSecondary">
        {t('notifications.spaceDeletedAlways')}
      </AppText>
      <Card py="$sm">
        <Switch
          testID="notifications-show-figures"
          label={t('notifications.showAmounts')}
          hint={t('notifications.showAmountsHint')}
          value={chosen.showAmounts}
          onChange={(on) => onChoose('showAmounts', on)}
        />
      </Card>
    </>
  )
}
