import { useRef, useState } from 'react'
import { useTranslation } from '@/i18n'
import { currentSession } from '@/services'
import { confirmVerificationCode, mailVerificationCode } from '@/services/reports/emailVerification'
import { AppText, Button, Card } from '@/ui'
import { ErrorText } from '@/ui/states/ErrorText'
import { RegisterCodeStep } from '../../identity/RegisterCodeStep'
import { type EmailProblem, emailProblemText, waitOf } from './emailProblem'

/** Lets the user prove with a mailed code that the account's address is theirs. */
export function EmailVerification({ onVerified }: { onVerified: () => void }) {
  const { t } = useTranslation()
  const [mailed, setMailed] = useState(false)
  const [problem, setProblem] = useState<EmailProblem | null>(null)
  const { busy, ask } = useOneRequest()
  const error = problem && emailProblemText(problem, t)

  /** Gives the seconds until the next mail may be asked for; null: at once; 0: the usual wait. */
  async function mail(): Promise<number | null> {
    const result = await ask(mailVerificationCode)
    if (!result) return null
    if (result.status === 'already_verified') {
      onVerified()
      return 0
    }
    if (result.status === 'sent') {
      setMailed(true)
      setProblem(null)
      return 0
    }
    setProblem(result)
    if (result.status === 'limited') return waitOf(result)
    return result.status === 'send_failed' ? 0 : null
  }

  async function confirm(code: string) {
    const result = await ask(() => confirmVerificationCode(code))
    if (result?.status === 'verified') onVerified()
    else if (result) setProblem(result)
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

/** Runs one request at a time; one that comes meanwhile is not sent and gives null. */
function useOneRequest() {
  const running = useRef(false)
  const [busy, setBusy] = useState(false)
  async function ask<Result>(request: () => Promise<Result>): Promise<Result | null> {
    if (running.current) return null
    running.current = true
    setBusy(true)
    const result = await request()
    running.current = false
    setBusy(false)
    return result
  }
  return { busy, ask }
}
