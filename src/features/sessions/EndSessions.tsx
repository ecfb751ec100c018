import { useState } from 'react'
import { useTranslation } from '@/i18n'
import { MCP_UI_ENABLED, type ReauthProof, useRemoteAction } from '@/services'
import { AppText } from '@/ui'
import { PasswordField } from '@/ui/fields/PasswordField'
import { ConfirmCard } from '@/ui/lists/ConfirmCard'
import { ProofInput } from '../identity/ProofInput'
import { passwordReady } from '../identity/proof'
import { useReauthMethod } from '../identity/useReauthMethod'
import { type Ending, end, type Result, refusalNotice } from './ending'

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
  const { busy, refusal, run, forget } = useRemoteAction<Result>()
  const method = useReauthMethod(refusal)
  const [password, setPassword] = useState('')
  const ready = !busy && passwordReady(password)

  async function attempt(proof: ReauthProof): Promise<void> {
    const result = await run(() => end(ending, proof))
    if (result?.status === 'done') onDone()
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
      <ProofInput
        testID="sessions"
        method={method}
        disabled={busy}
        refusal={refusal}
        onProof={attempt}
      >
        <AppText color="$textSecondary">{t('sessions.passwordHint')}</AppText>
        <PasswordField
          testID="sessions-password"
          label={t('sessions.password')}
          autoFocus
          disabled={busy}
          value={password}
          onChangeText={(text) => {
            setPassword(text)
            forget()
          }}
          onSubmitEditing={submit}
          error={refusal?.status === 'password' ? t('sessions.passwordInvalid') : undefined}
        />
      </ProofInput>
    </ConfirmCard>
  )
}

function consequenceOf({ kind }: Ending) {
  if (kind === 'one') return 'sessions.revokeConfirmBody'
  return MCP_UI_ENABLED ? 'sessions.revokeOthersConfirmBodyMcp' : 'sessions.revokeOthersConfirmBody'
}
