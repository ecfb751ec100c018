import { useTranslation } from '@/i18n'
import type { GoogleCredential } from '@/services'
import { openForgot } from '@/shell/navigation/auth'
import { AppText } from '@/ui'
import { TextLink } from '@/ui/controls/TextLink'
import { Box } from '@/ui/layer'
import { GoogleButton } from '../identity/GoogleButton'
import { useGoogleSignIn } from '../identity/googleSignIn'
import type { SignInMode } from './credentials'

/** The other way in, where the service and this device offer it. */
export function GoogleSection({
  mode,
  disabled,
  passwordRefused,
  onCredential,
}: {
  mode: SignInMode
  disabled: boolean
  /** Someone who signed up with Google may not know that they have no password. */
  passwordRefused: boolean
  onCredential: (credential: GoogleCredential) => unknown
}) {
  const { t } = useTranslation()
  const google = useGoogleSignIn()
  const isNew = mode === 'register'

  if (google === 'only-in-safari') {
    return isNew ? (
      <AppText testID="google-installed-ios-register">
        {t('auth.google.installedIosRegister')}
      </AppText>
    ) : (
      <TextLink testID="google-installed-ios-hint" onPress={openForgot}>
        {t('auth.google.installedIosHint')}
      </TextLink>
    )
  }
  if (google !== 'ready') return null
  return (
    <Box testID="google-auth-section" gap="$md">
      <AppText color="$textTertiary" textAlign="center">
        {t('auth.google.or')}
      </AppText>
      {passwordRefused && (
        <AppText testID="google-password-hint">{t('auth.google.passwordHint')}</AppText>
      )}
      <GoogleButton
        testID="google-signin-button"
        purpose="signin"
        text={isNew ? 'signup_with' : 'continue_with'}
        disabled={disabled}
        onCredential={onCredential}
      />
    </Box>
  )
}
