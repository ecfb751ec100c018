import { useEffect } from 'react'
import { useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import { type PushPermission, pushPermission, refreshPushPermission } from '@/services/push'
import {
  allowPushReports,
  keepPeriod,
  type ReportChange,
  type ReportSettings,
} from '@/services/reports/subscriptions'
import { openNotifications } from '@/shell/navigation/notifications'
import { AppText, Button, Card, Notice } from '@/ui'
import { hiddenDuplicates } from './channelRows'
import type { ReportSettingsModel } from './reportSettings'

type Hinted = { model: ReportSettingsModel; settings: ReportSettings }

const OFF: readonly PushPermission[] = ['undetermined', 'denied', 'blocked']

/** What keeps the notifications about reports from arriving on this phone. */
export function PushHints({ model, settings: { subscriptions, pushReports } }: Hinted) {
  const { t } = useTranslation()
  const { busy } = useStore(model.state)
  const permission = useStore(pushPermission)
  useEffect(() => void refreshPushPermission(), [])

  const expectsPush =
    pushReports !== null && subscriptions.some(({ channel }) => channel === 'push')
  if (!expectsPush) return null
  return (
    <>
      {OFF.includes(permission) && (
        <Card testID="report-settings-push-permission" gap="$md">
          <AppText>{t('reportSettings.pushPermission')}</AppText>
          <Button
            testID="report-settings-open-notifications"
            variant="tonal"
            onPress={openNotifications}
          >
            {t('reportSettings.openNotifications')}
          </Button>
        </Card>
      )}
      {!pushReports && (
        <Card testID="report-settings-push-off" gap="$md">
          <AppText>{t('reportSettings.pushReportsOff')}</AppText>
          <Button
            testID="report-settings-enable-push-reports"
            variant="tonal"
            busy={busy}
            onPress={() => model.run(allowPushReports)}
          >
            {t('reportSettings.enablePushReports')}
          </Button>
        </Card>
      )}
    </>
  )
}

/** Two reports come where one was meant, and no row here tells so. */
export function HiddenDuplicates({
  model,
  settings: { subscriptions },
  budgets,
}: Hinted & { budgets: readonly ({ id: string } | null)[] }) {
  const { t } = useTranslation()
  const { busy } = useStore(model.state)
  const shown = budgets.flatMap((space) =>
    model.channels.map((channel) => ({ spaceId: space?.id ?? null, channel })),
  )
  const hidden = hiddenDuplicates(subscriptions, shown)
  if (hidden.length === 0) return null

  const keepMonthly: ReportChange = async (reached) => {
    for (const route of hidden) await keepPeriod(route, 'month')(reached)
    return 'done'
  }
  return (
    <Card testID="report-settings-hidden-both" gap="$md">
      <Notice tone="warning" text={t('reportSettings.bothPeriodsHidden')} />
      <Button
        testID="report-settings-hidden-keep"
        variant="tonal"
        busy={busy}
        onPress={() => model.run(keepMonthly)}
      >
        {t('reportSettings.keepOnly.month')}
      </Button>
    </Card>
  )
}
