import { useTranslation } from '@/i18n'
import { MCP_UI_ENABLED, type ReauthProof, useRemoteAction } from '@/services'
import { ConfirmWithProof } from '../identity/ConfirmWithProof'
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

  async function attempt(proof: ReauthProof): Promise<void> {
    const result = await run(() => end(ending, proof))
    if (result?.status === 'done') onDone()
  }

  return (
    <ConfirmWithProof
      testID="sessions"
      title={
        ending.kind === 'one'
          ? t('sessions.revokeConfirmTitle', { label: ending.row.device })
          : t('sessions.revokeOthersConfirmTitle', { count: ending.count })
      }
      body={t(consequenceOf(ending))}
      method={method}
      password={{
        testID: 'sessions-password',
        label: t('sessions.password'),
        hint: t('sessions.passwordHint'),
        wrong: t('sessions.passwordInvalid'),
      }}
      action={t(ending.kind === 'one' ? 'sessions.revokeAction' : 'sessions.revokeOthersAction')}
      busy={busy}
      refusal={refusal}
      error={refusal && refusalNotice(refusal, t)}
      errorID="sessions-action-error"
      onProof={attempt}
      onEdit={forget}
      onCancel={onCancel}
    />
  )
}

function consequenceOf({ kind }: Ending) {
  if (kind === 'one') return 'sessions.revokeConfirmBody'
  return MCP_UI_ENABLED ? 'sessions.revokeOthersConfirmBodyMcp' : 'sessions.revokeOthersConfirmBody'
}
