import { type ReactNode, useState } from 'react'
import { ScrollView } from 'react-native'
import { bootResult } from '@/data/owner/bootOutcome'
import { useTranslation } from '@/i18n'
import { currentSession } from '@/services'
import { acknowledgeAccountDeleted } from '@/sync'
import { AppText, Button, Notice } from '@/ui'
import { Box, Spinner } from '@/ui/layer'

// Screens that stand in place of the app while nobody's data may be shown.

export function LoadingScreen() {
  return (
    <Box flex={1} bg="$background" alignItems="center" justifyContent="center">
      <Spinner size="large" color="$brand" />
    </Box>
  )
}

/** A title, what it means, and what can be done about it, in the middle of the screen. */
export function GateFrame({ testID, title, body, children }: GateFrameProps) {
  return (
    <Box testID={testID} flex={1} bg="$background">
      <ScrollView contentContainerStyle={{ flexGrow: 1, justifyContent: 'center' }}>
        <Box gap="$xl" p="$xxl" width="100%" maxW="$formMax" alignSelf="center">
          <AppText size="$titleM" role="heading" aria-level={1}>
            {title}
          </AppText>
          <AppText color="$textSecondary">{body}</AppText>
          {children}
        </Box>
      </ScrollView>
    </Box>
  )
}

type GateFrameProps = { testID: string; title: string; body: string; children: ReactNode }

/** The start of the app failed. */
export function BootstrapError({ onRetry }: { onRetry: () => void }) {
  const { t } = useTranslation()
  return (
    <Box flex={1} bg="$background" alignItems="center" justifyContent="center" gap="$xxl" p="$xxxl">
      <AppText size="$titleM" textAlign="center">
        {t('bootstrap.error')}
      </AppText>
      <Button onPress={onRetry}>{t('bootstrap.retry')}</Button>
    </Box>
  )
}

/** The device is full, and the database can't even be opened without some room. */
export function NoSpaceScreen({ onRetry }: { onRetry: () => void }) {
  const { t } = useTranslation()
  return (
    <GateFrame
      testID="boot-no-space"
      title={t('bootstrap.noSpace.title')}
      body={t('bootstrap.noSpace.body')}
    >
      <Button onPress={onRetry}>{t('bootstrap.retry')}</Button>
    </GateFrame>
  )
}

/** Nobody can tell whose data the device holds, so none of it is shown or sent. */
export function OwnerUnknownWall({ onRetry }: { onRetry: () => void }) {
  const { t } = useTranslation()
  const detail = bootResult.get().detail
  const email = currentSession.get()?.email
  const body =
    detail?.reason === 'ambiguous-owner'
      ? t('bootstrap.blocked.ambiguousBody')
      : t('bootstrap.blocked.foreignBody', { email: email ?? '' })
  const owners = detail?.owners.join(', ') || '-'
  return (
    <GateFrame testID="boot-owner-unknown" title={t('bootstrap.blocked.title')} body={body}>
      <Button onPress={onRetry}>{t('bootstrap.retry')}</Button>
      <AppText size="$caption" color="$textTertiary">
        {t('bootstrap.blocked.diagnostics', { email: email ?? '-', owners })}
      </AppText>
    </GateFrame>
  )
}

/** Tells that the service has deleted the account; the app starts anew once this is confirmed. */
export function AccountDeletedScreen({ onDone }: { onDone: () => void }) {
  const { t } = useTranslation()
  const [state, setState] = useState<'asking' | 'erasing' | 'failed'>('asking')

  async function confirm() {
    setState('erasing')
    try {
      await acknowledgeAccountDeleted()
    } catch (error) {
      console.warn('[bootstrap] данные удалённого аккаунта не стёрты', error)
      setState('failed')
      return
    }
    onDone()
  }

  return (
    <GateFrame
      testID="account-deleted"
      title={t('deletion.deleted.title')}
      body={t('deletion.deleted.body')}
    >
      {state === 'failed' && (
        <Notice testID="account-deleted-failed" tone="danger" text={t('deletion.deleted.failed')} />
      )}
      <Button testID="account-deleted-ok" busy={state === 'erasing'} onPress={confirm}>
        {t('deletion.deleted.ok')}
      </Button>
    </GateFrame>
  )
}
