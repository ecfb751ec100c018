import { useState } from 'react'
import type { SignInMethodsResponse } from '@/core'
import { useTranslation } from '@/i18n'
import { type GoogleCredential, useRemoteAction } from '@/services'
import { AppText } from '@/ui'
import { PasswordField } from '@/ui/fields/PasswordField'
import { Box } from '@/ui/layer'
import { LiveNotice } from '@/ui/states/LiveNotice'
import { GoogleButton } from '../identity/GoogleButton'
import { useGoogleSignIn } from '../identity/googleSignIn'
import { passwordReady } from '../identity/proof'
import { type Linked, link, linkNotice } from './googleLink'

type LinkGoogleProps = {
  onDone: (methods: SignInMethodsResponse) => void
  /** The account has Google already, from another device. */
  onAlreadyLinked: () => void
}

/** Lets an account with a password sign in with Google, too, where Google can be used. */
export function LinkGoogle(props: LinkGoogleProps) {
  const { t } = useTranslation()
  const google = useGoogleSignIn()
  switch (google) {
    case 'ready':
      return <LinkForm {...props} />
    case 'only-in-safari':
      return (
        <AppText testID="sign-in-methods-link-installed-ios">
          {t('signInMethods.linkInstalledIos')}
        </AppText>
      )
    default:
      return (
        <AppText testID="sign-in-methods-link-web-only" color="$textSecondary">
          {t(google === 'not-offered' ? 'auth.google.unavailable' : 'signInMethods.linkWebOnly')}
        </AppText>
      )
  }
}

function LinkForm({ onDone, onAlreadyLinked }: LinkGoogleProps) {
  const { t } = useTranslation()
  const [password, setPassword] = useState('')
  const [atGoogle, setAtGoogle] = useState(false)
  const { busy, refusal, run, forget } = useRemoteAction<Linked>()

  async function connect(credential: GoogleCredential): Promise<void> {
    const result = await run(() => link(credential, password))
    if (result?.status === 'done') onDone(result.methods)
    if (result?.status === 'already-linked') onAlreadyLinked()
  }

  return (
    <Box testID="sign-in-methods-link" gap="$lg">
      <AppText>{t('signInMethods.linkHint')}</AppText>
      <AppText color="$textSecondary">{t('signInMethods.linkPasswordFirst')}</AppText>
      <PasswordField
        testID="sign-in-methods-link-password"
        label={t('signInMethods.unlinkPassword')}
        disabled={busy || atGoogle}
        value={password}
        onChangeText={(text) => {
          setPassword(text)
          if (refusal?.status === 'password') forget()
        }}
        error={refusal?.status === 'password' ? t('signInMethods.passwordInvalid') : undefined}
      />
      <LiveNotice testID="sign-in-methods-link-error" text={refusal && linkNotice(refusal, t)} />
      {busy && (
        <AppText testID="sign-in-methods-link-pending" color="$textSecondary">
          {t('auth.google.linkPending')}
        </AppText>
      )}
      {!busy && passwordReady(password) && (
        <GoogleButton
          testID="sign-in-methods-link-google"
          purpose="reauth"
          text="continue_with"
          onCredential={connect}
          onPendingChange={setAtGoogle}
        />
      )}
    </Box>
  )
}
