import { useTranslation } from '@/i18n'
import type { ReauthProof } from '@/services'
import { AppText, Notice } from '@/ui'
import { Box } from '@/ui/layer'
import { GoogleButton } from './GoogleButton'
import { useGoogleSignIn } from './googleSignIn'

/** Has an account without a password prove itself by a fresh sign-in at Google. */
export function GoogleConfirm({
  testID,
  disabled = false,
  refusal,
  onProof,
}: {
  testID: string
  disabled?: boolean
  /** What came of the last proof; only the words that concern Google are shown. */
  refusal?: { status: string } | null
  onProof: (proof: ReauthProof) => unknown
}) {
  const { t } = useTranslation()
  const google = useGoogleSignIn()
  return (
    <Box testID={testID} gap="$md">
      <AppText>{t('auth.reauth.googleHint')}</AppText>
      {refusal?.status === 'google-expired' && (
        <Notice testID={`${testID}-expired`} tone="danger" text={t('auth.google.nonceExpired')} />
      )}
      {refusal?.status === 'google-stale' && (
        <Notice testID={`${testID}-stale`} tone="danger" text={t('auth.reauth.googleStale')} />
      )}
      {google === 'ready' && !disabled && (
        <GoogleButton
          testID={`${testID}-button`}
          purpose="reauth"
          text="continue_with"
          onCredential={(credential) => onProof({ google: credential })}
        />
      )}
      {google === 'only-in-safari' && (
        <AppText testID={`${testID}-installed-ios`}>{t('auth.reauth.googleInstalledIos')}</AppText>
      )}
      {(google === 'not-offered' || google === 'unsupported') && (
        <AppText testID={`${testID}-unsupported`} color="$textSecondary">
          {t(google === 'not-offered' ? 'auth.google.unavailable' : 'auth.reauth.googleWebOnly')}
        </AppText>
      )}
    </Box>
  )
}
