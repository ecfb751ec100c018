import { useEffect, useState } from 'react'
import { useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import { isWebTransport } from '@/services'
import { backToLogin } from '@/shell/navigation/auth'
import { isHeldByAccount, signingIn } from '@/sync'
import { TextLink } from '@/ui/controls/TextLink'
import { AuthForm } from './AuthForm'
import { PrivacyPolicyLink } from './PrivacyPolicyLink'
import { SignInPage } from './SignInPage'

export function RegisterScreen() {
  const { t } = useTranslation()
  const busy = useStore(signingIn)
  const staysHere = useStaysHere()
  return (
    <SignInPage
      title={t('auth.registerTitle')}
      subtitle={t(staysHere ? 'auth.registerSubtitle' : 'auth.loginSubtitle')}
    >
      <AuthForm mode="register" />
      {/* There, nothing of Kavro shows without an account, so a step back would leave it. */}
      {isWebTransport() && (
        <TextLink testID="register-back" disabled={busy} onPress={backToLogin}>
          {t('auth.forgot.back')}
        </TextLink>
      )}
      <PrivacyPolicyLink />
    </SignInPage>
  )
}

/** Whether a new account leaves the device what it holds, as it nearly always does. */
function useStaysHere(): boolean {
  const [stays, setStays] = useState(true)
  useEffect(() => {
    isHeldByAccount().then(
      (held) => setStays(!held),
      () => setStays(false),
    )
  }, [])
  return stays
}
