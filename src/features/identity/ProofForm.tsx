import { useEffect, useState } from 'react'
import { useTranslation } from '@/i18n'
import type { ProofRefusal, ReauthProof } from '@/services'
import { AppText, Button } from '@/ui'
import { PasswordField } from '@/ui/fields/PasswordField'
import { Box } from '@/ui/layer'
import { GoogleConfirm } from './GoogleConfirm'
import { passwordReady, proofRefusalText } from './proof'
import { useReauthMethod } from './useReauthMethod'

type ProofFormProps = {
  testID: string
  submitLabel: string
  /** The action is running. */
  busy: boolean
  /** The action needs something else first. */
  blocked?: boolean
  refusal: ProofRefusal | null
  onProof: (proof: ReauthProof) => unknown
  /** The password is being changed, so a refusal no longer speaks of it. */
  onEdit: () => void
}

/** Asks for whichever proof the account can give, and hands it to the action that needs it. */
export function ProofForm(props: ProofFormProps) {
  const { t } = useTranslation()
  const { testID, busy, blocked = false, refusal, onProof } = props
  const { method, requireGoogle } = useReauthMethod()

  const needsGoogle = refusal?.status === 'google-required'
  useEffect(() => {
    if (needsGoogle) requireGoogle()
  }, [needsGoogle, requireGoogle])

  return (
    <Box testID={testID}>
      {method === 'checking' && (
        <AppText testID={`${testID}-checking`} color="$textSecondary">
          {t('auth.reauth.checking')}
        </AppText>
      )}
      {method === 'google' && (
        <GoogleConfirm
          testID={`${testID}-google`}
          disabled={busy || blocked}
          refusal={refusal}
          onProof={onProof}
        />
      )}
      {method === 'password' && <PasswordProof {...props} />}
    </Box>
  )
}

function PasswordProof({
  testID,
  submitLabel,
  busy,
  blocked = false,
  refusal,
  onProof,
  onEdit,
}: ProofFormProps) {
  const { t } = useTranslation()
  const [password, setPassword] = useState('')
  const ready = !busy && !blocked && passwordReady(password)
  const submit = () => (ready ? onProof(password) : undefined)
  const isAboutPassword = refusal?.status === 'password' || refusal?.status === 'password-required'
  return (
    <Box gap="$lg">
      <PasswordField
        testID={`${testID}-password`}
        label={t('mcp.proof.password')}
        disabled={busy}
        value={password}
        onChangeText={(text) => {
          setPassword(text)
          onEdit()
        }}
        onSubmitEditing={submit}
        error={isAboutPassword ? proofRefusalText(refusal, t) : undefined}
      />
      <Button testID={`${testID}-submit`} busy={busy} disabled={!ready} onPress={submit}>
        {submitLabel}
      </Button>
    </Box>
  )
}
