import { useState } from 'react'
import { useTranslation } from '@/i18n'
import { currentSession, useRemoteAction } from '@/services'
import { confirmVerificationCode, mailVerificationCode } from '@/services/reports/emailVerification'
import { AppText, Button, Card } from '@/ui'
import { ErrorText } from '@/ui/states/ErrorText'
import { RegisterCodeStep } from '../../identity/RegisterCodeStep'
import { emailProblemText, waitOf } from './emailProblem'

type MailResult = Awaited<ReturnType<typeof mailVerificationCode>>
type CodeResult = Awaited<ReturnType<typeof confirmVerificationCode>>

/** Lets the user prove with a mailed code that the account's address is theirs. */
export function EmailVerification({ onVerified }: { onVerified: () => void }) {
  const { t } = useTranslation()
  const [mailed, setMailed] = useState(false)
  const { busy, refusal, run } = useRemoteAction<MailResult | CodeResult>()
  const error = refusal && emailProblemText(refusal, t)

  /** Gives the seconds until the next mail may be asked for; null: at once; 0: the usual wait. */
  async function mail(): Promise<number | null> {
    const result = await run(mailVerificationCode)
    switch (result?.status) {
      case 'done':
        if (result.answer === 'sent') setMailed(true)
        else onVerified()
        return 0
      case 'limited':
        return waitOf(result)
      case 'send_failed':
        return 0
      default:
        return null
    }
  }

  async function confirm(code: string) {
    const result = await run(() => confirmVerificationCode(code))
    if (result?.status === 'done') onVerified()
  }

  if (mailed) {
    return (
      <Card testID="report-settings-verify-code">
        <RegisterCodeStep
          email={currentSession.get()?.email ?? ''}
          pending={busy}
          error={error}
          onSubmit={confirm}
          onResend={mail}
        />
      </Card>
    )
  }
  return (
    <Card testID="report-settings-verify" gap="$md">
      <AppText>{t('reportSettings.verify.offer')}</AppText>
      <ErrorText testID="report-settings-verify-error" text={error} />
      <Button testID="report-settings-verify-send" variant="tonal" busy={busy} onPress={mail}>
        {t('reportSettings.verify.send')}
      </Button>
    </Card>
  )
}
