import { useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import { openForgot, switchToRegister } from '@/shell/navigation/auth'
import { signingIn } from '@/sync'
import { TextLink } from '@/ui/controls/TextLink'
import { AuthForm } from './AuthForm'
import { EraseBrowserData, SignedOutLine } from './BrowserData'
import { PrivacyPolicyLink } from './PrivacyPolicyLink'
import { SignInPage } from './SignInPage'

export function LoginScreen() {
  const { t } = useTranslation()
  const busy = useStore(signingIn)
  return (
    <SignInPage title={t('auth.loginTitle')} subtitle={t('auth.loginSubtitle')}>
      <SignedOutLine />
      <AuthForm mode="login" />
      <TextLink testID="open-forgot" disabled={busy} onPress={openForgot}>
        {t('auth.forgot.link')}
      </TextLink>
      <TextLink testID="switch-to-register" disabled={busy} onPress={switchToRegister}>
        {[t('auth.noAccount'), t('auth.registerAction')].join(' ')}
      </TextLink>
      <EraseBrowserData />
      <PrivacyPolicyLink />
    </SignInPage>
  )
}
