import { useState, useSyncExternalStore } from 'react'
import type { SignInMethodsResponse } from '@/core'
import { appNow, useTranslation } from '@/i18n'
import { isAuthenticated, loadSignInMethods, subscribeSession } from '@/services'
import { useRemoteLoad } from '@/services/useRemoteLoad'
import { openLogin } from '@/shell/navigation/auth'
import { openSessions } from '@/shell/navigation/sessions'
import { closeSignInMethods } from '@/shell/navigation/signInMethods'
import { AppText, Button, Notice, Skeleton } from '@/ui'
import { Row } from '@/ui/layer'
import { RowsCard } from '@/ui/lists/LinkRow'
import { PushedScreen } from '@/ui/page/PushedScreen'
import { ServiceFailure } from '@/ui/states/ServiceFailure'
import { OfOneUser } from '../identity/OfOneUser'
import { linkChange, linkState } from './googleLink'
import { LinkGoogle } from './LinkGoogle'
import { UnlinkGoogle } from './UnlinkGoogle'

/** How the user can sign in, and the way to add Google or take it off. */
export function SignInMethodsScreen() {
  const { t } = useTranslation()
  const signedIn = useSyncExternalStore(subscribeSession, isAuthenticated, isAuthenticated)
  return (
    <PushedScreen
      testID="sign-in-methods"
      title={t('signInMethods.title')}
      backLabel={t('signInMethods.back')}
      onBack={closeSignInMethods}
    >
      {signedIn ? (
        <OfOneUser>
          <Methods />
        </OfOneUser>
      ) : (
        <>
          <AppText testID="sign-in-methods-signed-out">{t('signInMethods.signedOut')}</AppText>
          <Button testID="sign-in-methods-login" onPress={openLogin}>
            {t('signInMethods.signIn')}
          </Button>
        </>
      )}
    </PushedScreen>
  )
}

function Methods() {
  const { t, locale } = useTranslation()
  const { load, reload, show } = useRemoteLoad(loadSignInMethods)
  const [confirming, setConfirming] = useState(false)
  const [changed, setChanged] = useState<'linked' | 'unlinked' | null>(null)

  if (load.status === 'loading') return <Skeleton testID="sign-in-methods-loading" />
  if (load.status !== 'ready') {
    return (
      <ServiceFailure
        name="sign-in-methods"
        status={load.status}
        text={t(`signInMethods.${load.status}`)}
        retryLabel={t('signInMethods.retry')}
        onRetry={reload}
      />
    )
  }

  const methods = load.data
  const change = linkChange(methods)
  const showChanged = (data: SignInMethodsResponse) => {
    setConfirming(false)
    setChanged(data.google ? 'linked' : 'unlinked')
    show({ status: 'ready', data })
  }
  return (
    <>
      <RowsCard>
        <Method
          testID="sign-in-methods-password"
          title={t('signInMethods.password')}
          state={t(
            methods.password ? 'signInMethods.passwordSet' : 'signInMethods.passwordMissing',
          )}
        />
        <Method
          testID="sign-in-methods-google"
          title={t('signInMethods.google')}
          state={linkState(methods, appNow(), locale, t)}
        />
      </RowsCard>
      {changed && (
        <Notice
          testID={`sign-in-methods-${changed}`}
          tone="neutral"
          text={t(`signInMethods.${changed}`)}
        />
      )}
      {changed === 'unlinked' && (
        <Button testID="sign-in-methods-sessions" variant="tonal" onPress={openSessions}>
          {t('signInMethods.openSessions')}
        </Button>
      )}
      {change === 'link' && <LinkGoogle onDone={showChanged} onAlreadyLinked={reload} />}
      {change === 'last-method' && (
        <AppText testID="sign-in-methods-last">{t('signInMethods.lastMethod')}</AppText>
      )}
      {change === 'unlink' && !confirming && (
        <>
          <AppText color="$textSecondary">{t('signInMethods.googleNotYou')}</AppText>
          <Button
            testID="sign-in-methods-unlink"
            variant="danger"
            onPress={() => setConfirming(true)}
          >
            {t('signInMethods.unlink')}
          </Button>
        </>
      )}
      {change === 'unlink' && confirming && (
        <UnlinkGoogle onCancel={() => setConfirming(false)} onDone={showChanged} />
      )}
    </>
  )
}

function Method({ testID, title, state }: { testID: string; title: string; state: string }) {
  return (
    <Row
      testID={testID}
      accessible
      role="group"
      aria-label={`${title}: ${state}`}
      alignItems="center"
      gap="$md"
      py="$md"
    >
      <AppText flex={1} fontWeight="500">
        {title}
      </AppText>
      <AppText size="$bodyS" color="$textSecondary">
        {state}
      </AppText>
    </Row>
  )
}
