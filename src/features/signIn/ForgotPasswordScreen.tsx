import { useState } from 'react'
import { emailSchema } from '@/core'
import { type PlainMessageKey, useTranslation } from '@/i18n'
import { requestPasswordReset } from '@/services'
import { backToLogin } from '@/shell/navigation/auth'
import { AppText, Button, Field, LiveRegion } from '@/ui'
import { TextLink } from '@/ui/controls/TextLink'
import { ErrorText } from '@/ui/states/ErrorText'
import { emailFault } from './credentials'
import { SignInPage } from './SignInPage'
import { isRefusal } from './steps'

export function ForgotPasswordScreen() {
  const { t } = useTranslation()
  const [sent, setSent] = useState(false)
  return (
    <SignInPage title={t('auth.forgot.title')} subtitle={t('auth.forgot.subtitle')}>
      <LiveRegion testID="forgot-sent-live" position={sent ? 'relative' : 'absolute'}>
        {sent && <AppText testID="forgot-sent">{t('auth.forgot.sent')}</AppText>}
      </LiveRegion>
      {!sent && <ForgotPasswordForm onSent={() => setSent(true)} />}
      <TextLink testID="forgot-back" onPress={backToLogin}>
        {t('auth.forgot.back')}
      </TextLink>
    </SignInPage>
  )
}

function ForgotPasswordForm({ onSent }: { onSent: () => void }) {
  const { t } = useTranslation()
  const [email, setEmail] = useState('')
  const [fault, setFault] = useState<PlainMessageKey>()
  const [error, setError] = useState<PlainMessageKey>()
  const [busy, setBusy] = useState(false)

  async function submit() {
    if (busy) return
    const found = emailFault(email)
    setFault(found)
    if (found) return
    setError(undefined)
    setBusy(true)
    const failure = await requestFailure(emailSchema.parse(email))
    setBusy(false)
    if (failure) setError(failure)
    else onSent()
  }

  return (
    <>
      <Field
        testID="forgot-email"
        label={t('auth.email')}
        keyboardType="email-address"
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="email"
        textContentType="emailAddress"
        disabled={busy}
        value={email}
        onChangeText={setEmail}
        onSubmitEditing={submit}
        error={fault && t(fault)}
      />
      <ErrorText testID="forgot-error" text={error && t(error)} />
      <Button testID="forgot-submit" busy={busy} onPress={submit}>
        {t('auth.forgot.submit')}
      </Button>
    </>
  )
}

/** Null also when the service refused: nobody shall learn from it which addresses have accounts. */
async function requestFailure(email: string): Promise<PlainMessageKey | null> {
  try {
    await requestPasswordReset(email)
  } catch (error) {
    if (isRefusal(error, 'network')) return 'auth.errors.network'
    if (isRefusal(error, 'rate_limited')) return 'auth.errors.rateLimited'
  }
  return null
}
