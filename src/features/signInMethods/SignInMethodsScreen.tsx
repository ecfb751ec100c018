import { useState } from 'react'
import type { SignInMethodsResponse } from '@/core'
import { appNow, useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import { currentSession, loadSignInMethods, useRemoteLoad } from '@/services'
import { openLogin } from '@/shell/navigation/auth'
import { openSessions } from '@/shell/navigation/sessions'
import { closeSignInMethods } from '@/shell/navigation/signInMethods'
import { AppText, Button, Notice } from '@/ui'
import { Row } from '@/ui/layer'
import { RowsCard } from '@/ui/lists/LinkRow'
import { PushedScreen } from '@/ui/page/PushedScreen'
import { ServiceLoad } from '@/ui/states/ServiceLoad'
import { OfOneUser } from '../identity/OfOneUser'
import { linkChange, linkState } from './googleLink'
import { LinkGoogle } from './LinkGoogle'
import { UnlinkGoogle } from './UnlinkGoogle'

/** How the user can sign in, and the way to add Google or take it off. */
export function SignInMethodsScreen() {
  const { t } = useTranslation()
  const signedIn = useStore(currentSession) !== null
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
  const { load, reload, show } = useRemoteLoad(loadSignInMethods)
  const [changed, setChanged] = useState<'linked' | 'unlinked' | null>(null)
  return (
    <ServiceLoad name="sign-in-methods" texts="signInMethods" load={load} onRetry={reload}>
      {(methods) => (
        <MethodList
          methods={methods}
          changed={changed}
          onChange={(data) => {
            setChanged(data.google ? 'linked' : 'unlinked')
            show({ status: 'ready', data })
          }}
          onOutdated={reload}
        />
      )}
    </ServiceLoad>
  )
}

function MethodList({
  methods,
  changed,
  onChange,
  onOutdated,
}: {
  methods: SignInMethodsResponse
  /** What the user has just done. */
  changed: 'linked' | 'unlinked' | null
  onChange: (methods: SignInMethodsResponse) => void
  onOutdated: () => void
}) {
  const { t, locale } = useTranslation()
  const change = linkChange(methods)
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
      {change === 'link' && <LinkGoogle onDone={onChange} onAlreadyLinked={onOutdated} />}
      {change === 'unlink' && <UnlinkGoogle onDone={onChange} />}
      {change === 'last-method' && (
        <AppText testID="sign-in-methods-last">{t('signInMethods.lastMethod')}</AppText>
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
      <AppText flex={1} fontWeight="600">
        {title}
      </AppText>
      <AppText size="$bodyS" color="$textSecondary">
        {state}
      </AppText>
    </Row>
  )
}
