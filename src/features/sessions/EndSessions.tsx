import { useState } from 'react'
import { useTranslation } from '@/i18n'
import { MCP_UI_ENABLED, type ReauthProof } from '@/services'
import { AppText, Button, Card, LiveRegion, Notice } from '@/ui'
import { Buttons } from '@/ui/controls/Buttons'
import { PasswordField } from '@/ui/fields/PasswordField'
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
  const notice = refusal && refusalNotice(refusal, t)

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
    <Card testID="sessions-confirm" gap="$lg">
      <AppText size="$titleS" role="heading" aria-level={2}>
        {ending.kind === 'one'
          ? t('sessions.revokeConfirmTitle', { label: ending.row.device })
          : t('sessions.revokeOthersConfirmTitle', { count: ending.count })}
      </AppText>
      <AppText>{t(consequenceOf(ending))}</AppText>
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
      <LiveRegion position={notice ? 'relative' : 'absolute'}>
        {notice && <Notice testID="sessions-action-error" tone="danger" text={notice} />}
      </LiveRegion>
      <Buttons>
        {method === 'password' && (
          <Button
            testID="sessions-confirm-submit"
            variant="danger"
            busy={busy}
            disabled={!ready}
            onPress={submit}
          >
            {t(ending.kind === 'one' ? 'sessions.revokeAction' : 'sessions.revokeOthersAction')}
          </Button>
        )}
        <Button testID="sessions-confirm-cancel" variant="text" disabled={busy} onPress={onCancel}>
          {t('common.cancel')}
        </Button>
      </Buttons>
    </Card>
  )
}

function consequenceOf({ kind }: Ending) {
  if (kind === 'one') return 'sessions.revokeConfirmBody'
  return MCP_UI_ENABLED ? 'sessions.revokeOthersConfirmBodyMcp' : 'sessions.revokeOthersConfirmBody'
}
