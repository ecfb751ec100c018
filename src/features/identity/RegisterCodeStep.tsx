import { useState } from 'react'
import { useTranslation } from '@/i18n'
import { AppText, Button, Field, LiveRegion } from '@/ui'
import { TextLink } from '@/ui/controls/TextLink'
import { Box } from '@/ui/layer'
import { ErrorText } from '@/ui/states/ErrorText'
import { RESEND_COOLDOWN_SEC, resendLabel } from './resend'
import { useCountdown } from './useCountdown'

/** Takes the code that was mailed to an address; the caller checks it. */
export function RegisterCodeStep({
  email,
  pending,
  error,
  onSubmit,
  onResend,
  onChangeEmail,
}: {
  email: string
  /** A code is being checked. */
  pending: boolean
  error: string | null
  onSubmit: (code: string) => unknown
  /**
   * Sends a new code, where that is possible. Gives the seconds that the service asks to wait, 0 for
   * the usual wait, or null when nothing was sent.
   */
  onResend?: () => Promise<number | null>
  onChangeEmail?: () => void
}) {
  const { t } = useTranslation()
  const [code, setCode] = useState('')
  const submit = () => (pending ? undefined : onSubmit(code))
  return (
    <Box gap="$lg">
      <Box gap="$xs">
        <AppText testID="verify-title" size="$titleM" role="heading" aria-level={2}>
          {t('auth.verify.title')}
        </AppText>
        <AppText testID="verify-sent">{t('auth.verify.sent', { email })}</AppText>
      </Box>
      <Field
        testID="verify-code"
        label={t('auth.verify.code')}
        keyboardType="number-pad"
        inputMode="numeric"
        autoComplete="one-time-code"
        textContentType="oneTimeCode"
        autoCorrect={false}
        autoFocus
        maxLength={12}
        disabled={pending}
        value={code}
        onChangeText={setCode}
        onSubmitEditing={submit}
      />
      <ErrorText testID="verify-error" text={error} />
      <Button testID="verify-submit" busy={pending} onPress={submit}>
        {t(pending ? 'auth.verify.pending' : 'auth.verify.submit')}
      </Button>
      {onResend ? (
        <Resend onResend={onResend} />
      ) : (
        <AppText testID="verify-google-resend" size="$bodyS" color="$textSecondary">
          {t('auth.google.codeResendHint')}
        </AppText>
      )}
      {onChangeEmail && (
        <TextLink testID="verify-change-email" onPress={onChangeEmail}>
          {t(onResend ? 'auth.verify.changeEmail' : 'auth.google.codeBack')}
        </TextLink>
      )}
    </Box>
  )
}

function Resend({ onResend }: { onResend: () => Promise<number | null> }) {
  const { t } = useTranslation()
  const [wait, startWait] = useCountdown(RESEND_COOLDOWN_SEC)

  async function resend() {
    startWait(RESEND_COOLDOWN_SEC)
    const next = await onResend()
    if (next !== 0) startWait(next ?? 0)
  }

  return (
    <Box gap="$sm">
      <Button testID="verify-resend" variant="text" disabled={wait > 0} onPress={resend}>
        {resendLabel(wait, t)}
      </Button>
      <LiveRegion testID="verify-resend-live">
        {wait === 0 && (
          <AppText testID="verify-resend-ready" size="$bodyS" color="$textSecondary">
            {t('auth.verify.resendReady')}
          </AppText>
        )}
      </LiveRegion>
      <AppText size="$bodyS" color="$textSecondary">
        {t('auth.verify.noMail')}
      </AppText>
    </Box>
  )
}
