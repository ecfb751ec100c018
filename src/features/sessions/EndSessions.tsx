import { useState } from 'react'
import { useTranslation } from '@/i18n'
import { MCP_UI_ENABLED, type ReauthProof } from '@/services'
import { AppText } from '@/ui'
import { PasswordField } from '@/ui/fields/PasswordField'
import { ConfirmCard } from '@/ui/lists/ConfirmCard'
import { GoogleConfirm } from '../identity/GoogleConfirm'
import { passwordReady } from '../identity/proof'
import { useReauthMethod } from '../identity/useReauthMethod'
import { type Ending, end, type Refusal, refusalNotice } from './ending'

/** Ends sessions once the user has proved who they are. */
export function EndSessions({
  ending,
  onCancel,
  onDone,
}: {
  ending: Ending
  onCancel: () => void
  onDone: () => void
}) {
  const { t } = useTranslation()
  const { method, requireGoogle } = useReauthMethod()
  const [password, setPassword] = useState('')
  const [busy, setBusy] = useState(false)
  const [refusal, setRefusal] = useState<Refusal | null>(null)
  const ready = !busy && passwordReady(password)

  async function attempt(proof: ReauthProof): Promise<void> {
    setBusy(true)
    setRefusal(null)
    const result = await end(ending, proof)
    setBusy(false)
    if (result.status === 'done') return onDone()
    setRefusal(result)
    if (result.status !== 'google-required') return
    setPassword('')
    requireGoogle()
  }
  const submit = () => (ready ? attempt(password) : undefined)

  return (
    <ConfirmCard
      testID="sessions-confirm"
      title={
        ending.kind === 'one'
          ? t('sessions.revokeConfirmTitle', { label: ending.row.device })
          : t('sessions.revokeOthersConfirmTitle', { count: ending.count })
      }
      body={t(consequenceOf(ending))}
      error={refusal && refusalNotice(refusal, t)}
      errorID="sessions-action-error"
      action={t(ending.kind === 'one' ? 'sessions.revokeAction' : 'sessions.revokeOthersAction')}
      busy={busy}
      ready={ready}
      onConfirm={method === 'password' ? submit : undefined}
      onCancel={onCancel}
    >
      {method === 'checking' && (
        <AppText testID="sessions-checking" color="$textSecondary">
          {t('auth.reauth.checking')}
        </AppText>
      )}
      {method === 'google' && (
        <GoogleConfirm
          testID="sessions-google"
          disabled={busy}
          refusal={refusal}
          onProof={attempt}
        />
      )}
      {method === 'password' && (
        <>
          <AppText color="$textSecondary">{t('sessions.passwordHint')}</AppText>
          <PasswordField
            testID="sessions-password"
            label={t('sessions.password')}
            autoFocus
            disabled={busy}
            value={password}
            onChangeText={(text) => {
              setPassword(text)
              setRefusal(null)
            }}
            onSubmitEditing={submit}
            error={refusal?.status === 'password' ? t('sessions.passwordInvalid') : undefined}
          />
        </>
      )}
    </ConfirmCard>
  )
}

function consequenceOf({ kind }: Ending) {
  if (kind === 'one') return 'sessions.revokeConfirmBody'
  return MCP_UI_ENABLED ? 'sessions.revokeOthersConfirmBodyMcp' : 'sessions.revokeOthersConfirmBody'
}
