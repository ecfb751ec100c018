import type { ReactNode } from 'react'
import { useTranslation } from '@/i18n'
import { openForgot } from '@/shell/navigation/auth'
import { AppText, Button, Field, Notice } from '@/ui'
import { Form } from '@/ui/fields/Form'
import { PasswordField } from '@/ui/fields/PasswordField'
import { ErrorText } from '@/ui/states/ErrorText'
import { RegisterCodeStep } from '../identity/RegisterCodeStep'
import { CurrencyChoice } from './CurrencyChoice'
import { type SignInMode, submitLabel } from './credentials'
import { GoogleLinkStep } from './GoogleLinkStep'
import { GoogleSection } from './GoogleSection'
import { GoogleSignupStep } from './GoogleSignupStep'
import { useCurrencyChoice } from './useCurrencyChoice'
import { useSignIn } from './useSignIn'

/** Signs a user in or up, one step after the other. */
export function AuthForm({ mode }: { mode: SignInMode }) {
  const currency = useCurrencyChoice(mode === 'register')
  const signIn = useSignIn(mode, currency.decide)
  const { step, busy, error } = signIn
  switch (step.kind) {
    case 'form':
      return (
        <CredentialsForm mode={mode} signIn={signIn}>
          <CurrencyChoice currency={currency} />
        </CredentialsForm>
      )
    case 'code':
      return (
        <RegisterCodeStep
          email={step.email}
          pending={busy}
          error={error}
          onSubmit={signIn.confirmCode}
          {...(step.via === 'form' && { onResend: signIn.resendCode })}
          onChangeEmail={signIn.backToForm}
        />
      )
    case 'link':
      return (
        <GoogleLinkStep
          key={step.ticket}
          pending={busy}
          failure={error}
          onSubmit={signIn.linkGoogle}
          onRetry={signIn.backToForm}
          // The login screen has this link already.
          onForgot={mode === 'register' ? openForgot : undefined}
        />
      )
    case 'signup':
      return (
        <GoogleSignupStep
          pending={busy}
          error={error}
          onSubmit={signIn.signUpWithGoogle}
          onCancel={signIn.backToForm}
        >
          <CurrencyChoice currency={currency} />
        </GoogleSignupStep>
      )
  }
}

/** E-mail and password; a new account has terms besides. */
function CredentialsForm({
  mode,
  signIn,
  children: terms,
}: {
  mode: SignInMode
  signIn: ReturnType<typeof useSignIn>
  children: ReactNode
}) {
  const { t } = useTranslation()
  const { busy, wait, credentials, faults } = signIn
  const isNew = mode === 'register'
  return (
    <>
      {signIn.isUnknownGoogle && (
        <Notice testID="google-not-found" tone="neutral" text={t('auth.google.notFound')} />
      )}
      <Form onSubmit={signIn.submit}>
        <Field
          testID="auth-email"
          label={t('auth.email')}
          keyboardType="email-address"
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete={isNew ? 'email' : 'username'}
          textContentType="username"
          disabled={busy}
          value={credentials.email}
          onChangeText={(email) => signIn.type({ email })}
          onSubmitEditing={signIn.submit}
          error={faults.email && t(faults.email)}
        />
        <PasswordField
          testID="auth-password"
          label={t('auth.password')}
          isNew={isNew}
          disabled={busy}
          value={credentials.password}
          onChangeText={(password) => signIn.type({ password })}
          onSubmitEditing={signIn.submit}
          error={faults.password && t(faults.password)}
        />
        {isNew && (
          <AppText testID="auth-password-hint" size="$caption" color="$textSecondary">
            {t('auth.passwordHint')}
          </AppText>
        )}
        {isNew && terms}
        <ErrorText testID="auth-error" text={signIn.error} />
        <Button
          testID="auth-submit"
          busy={busy}
          disabled={isNew && wait > 0 && !busy}
          onPress={signIn.submit}
        >
          {submitLabel(mode, busy, wait, t)}
        </Button>
      </Form>
      <GoogleSection
        mode={mode}
        disabled={busy}
        passwordRefused={signIn.passwordRefused}
        onCredential={signIn.withGoogle}
      />
    </>
  )
}
