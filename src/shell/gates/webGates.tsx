import { useEffect, useEffectEvent } from 'react'
import { useTranslation } from '@/i18n'
import { useGone } from '@/platform/useGone'
import { eraseBrowserData } from '@/sync'
import { AppText, Button } from '@/ui'
import { Spinner } from '@/ui/layer'
import { AuthScreen } from '@/ui/page/AuthScreen'
import type { BlockedReason } from './bootGate'
import { GateFrame } from './gates'
import { repeatSignInCheck } from './repeatSignInCheck'
import { tabLock } from './tabLock'

// What only a browser's start can run into.

/** The browser's data is on its way out, which an upload may hold up. */
export function ErasingScreen() {
  const { t } = useTranslation()
  return (
    <GateFrame
      testID="boot-erasing"
      title={t('bootstrap.erasing.title')}
      body={t('bootstrap.erasing.body')}
    >
      <Spinner size="large" color="$brand" />
    </GateFrame>
  )
}

/** The user has deleted the site's data under the open page, which can't keep anything any more. */
export function DataClearedScreen() {
  const { t } = useTranslation()
  return (
    <GateFrame
      testID="boot-data-cleared"
      title={t('bootstrap.cleared.title')}
      body={t('bootstrap.cleared.body')}
    >
      <Button onPress={() => globalThis.location.reload()}>{t('bootstrap.cleared.again')}</Button>
    </GateFrame>
  )
}

/** Data that was to be erased is still there; the next page deletes it before it opens any. */
export function LocalDbWipeFailedScreen() {
  const { t } = useTranslation()
  return (
    <GateFrame
      testID="boot-wipe-failed"
      title={t('bootstrap.wipeFailed.title')}
      body={t('bootstrap.wipeFailed.body')}
    >
      <Button onPress={eraseBrowserData}>{t('bootstrap.wipeFailed.reload')}</Button>
    </GateFrame>
  )
}

/** The service could not be asked whether this browser is signed in. */
export function WebOfflineScreen({ onRetry }: { onRetry: () => void }) {
  const { t } = useTranslation()
  useEffect(() => repeatSignInCheck(onRetry), [onRetry])
  return (
    <AuthScreen testID="boot-offline" title={t('bootstrap.offline.title')}>
      <AppText>{t('bootstrap.offline.body')}</AppText>
      <Button onPress={onRetry}>{t('bootstrap.retry')}</Button>
    </AuthScreen>
  )
}

const BLOCKED_TEXTS = {
  'old-tab': { title: 'bootstrap.oldTab.title', body: 'bootstrap.oldTab.body' },
  'other-tab': { title: 'bootstrap.otherTab.title', body: 'bootstrap.otherTab.body' },
  unsupported: { title: 'bootstrap.unsupported.title', body: 'bootstrap.unsupported.body' },
  'no-place': { title: 'bootstrap.noPlace.title', body: 'bootstrap.noPlace.body' },
} as const satisfies Record<BlockedReason, object>

/** This tab may not work on the data. */
export function WebBlockedScreen({ reason }: { reason: BlockedReason }) {
  const { t } = useTranslation()
  const { title, body } = BLOCKED_TEXTS[reason]
  return (
    <AuthScreen testID={`boot-${reason}`} title={t(title)}>
      <AppText>{t(body)}</AppText>
    </AuthScreen>
  )
}

/** Another tab works on the data; `onTurn` is called when it has closed or given way. */
export function OtherTabScreen({
  reason,
  onTurn,
}: {
  reason: 'old-tab' | 'other-tab'
  onTurn: () => void
}) {
  const start = useEffectEvent(onTurn)
  const gone = useGone()
  useEffect(() => {
    void tabLock.turn().then(() => {
      if (!gone.current) start()
    })
  }, [gone])
  return <WebBlockedScreen reason={reason} />
}
