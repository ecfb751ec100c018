import { useState } from 'react'
import { passwordSchema, type SignInMethodsResponse } from '@/core'
import { type PlainMessageKey, useTranslation } from '@/i18n'
import { confirmPasswordReset, initStandaloneAuth } from '@/services'
import { AppText, Button, LiveRegion } from '@/ui'
import { PasswordField } from '@/ui/fields/PasswordField'
import { Box } from '@/ui/layer'
import { AuthScreen } from '@/ui/page/AuthScreen'
import { ErrorText } from '@/ui/states/ErrorText'
import { leaveStandalone, pageToken } from './pageAddress'
import { RESET_ERROR_KEY, resetOutcome } from './resetOutcome'

type View = 'form' | 'linkInvalid' | { done: SignInMethodsResponse | null }

/** Opened by the link of a password-reset mail, outside the app and without a session. */
export function ResetPasswordPage() {
  const { t } = useTranslation()
  const token = pageToken.get()
  const [view, setView] = useState<View>(token === null ? 'linkInvalid' : 'form')
  const isDone = typeof view === 'object'

  function settle(outcome: View): void {
    pageToken.set(null)
    setView(outcome)
  }

  return (
    <AuthScreen title={t('auth.reset.title')} subtitle={t('auth.reset.subtitle')}>
      <Box>
        <LiveRegion testID="reset-result-live">
          {isDone && <AppText testID="reset-done">{t('auth.reset.success')}</AppText>}
          {view === 'linkInvalid' && (
            <AppText testID="reset-link-invalid">{t('auth.errors.resetLinkInvalid')}</AppText>
          )}
        </LiveRegion>
        {view === 'form' && token !== null && <ResetForm token={token} onSettled={settle} />}
      </Box>

      {isDone && view.done && <ResetMethods methods={view.done} />}
      {isDone && (
        <Button testID="reset-to-login" onPress={() => leaveStandalone('login')}>
          {t('auth.reset.toLogin')}
        </Button>
      )}
      {view === 'linkInvalid' && (
        <Button testID="reset-request-new" onPress={() => leaveStandalone('forgot')}>
          {t('auth.reset.requestNew')}
        </Button>
      )}
    </AuthScreen>
  )
}

/** What is wrong with a new password, before the service is asked. */
function passwordFault(password: string): { field?: PlainMessageKey; form?: PlainMessageKey } {
  if (password === '') return { field: 'auth.errors.passwordRequired' }
  if (passwordSchema.safeParse(password).success) return {}
  return password.length < 8
    ? { field: 'auth.errors.passwordShort' }
    : { form: 'auth.errors.validation' }
}

function ResetForm({ token, onSettled }: { token: string; onSettled: (view: View) => void }) {
  const { t } = useTranslation()
  const [password, setPassword] = useState('')
  const [fault, setFault] = useState<ReturnType<typeof passwordFault>>({})
  const [busy, setBusy] = useState(false)

  async function submit() {
    const found = passwordFault(password)
    setFault(found)
    if (busy || found.field || found.form) return
    setBusy(true)
    try {
      initStandaloneAuth()
      onSettled({ done: await confirmPasswordReset(token, password) })
    } catch (error) {
      const failure = resetOutcome(error)
      if (failure === 'linkInvalid') onSettled('linkInvalid')
      else setFault({ form: RESET_ERROR_KEY[failure] })
    }
    setBusy(false)
  }

  return (
    <Box gap="$lg">
      <PasswordField
        isNew
        testID="reset-password"
        label={t('auth.reset.newPassword')}
        error={fault.field && t(fault.field)}
        value={password}
        onChangeText={setPassword}
        onSubmitEditing={submit}
        disabled={busy}
      />
      <AppText size="$caption" color="$textSecondary">
        {t('auth.passwordHint')}
      </AppText>
      <ErrorText testID="reset-error" text={fault.form && t(fault.form)} />
      <Button testID="reset-submit" busy={busy} onPress={submit}>
        {t('auth.reset.submit')}
      </Button>
    </Box>
  )
}

/** The ways into the account, so that a stranger's Google account would be noticed. */
function ResetMethods({ methods }: { methods: SignInMethodsResponse }) {
  const { t } = useTranslation()
  return (
    <Box testID="reset-methods" gap="$sm">
      <AppText>{t('auth.reset.methodsTitle')}</AppText>
      <AppText testID="reset-method-password">{t('signInMethods.password')}</AppText>
      {methods.google && (
        <>
          <AppText testID="reset-method-google">{t('signInMethods.google')}</AppText>
          <AppText color="$textSecondary">{t('auth.reset.methodsGoogleNotYou')}</AppText>
        </>
      )}
      <Button variant="tonal" testID="reset-to-methods" onPress={() => leaveStandalone('methods')}>
        {t('signInMethods.title')}
      </Button>
    </Box>
  )
}
