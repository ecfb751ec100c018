import { useState } from 'react'
import { useTranslation } from '@/i18n'
import type { ProofRefusal, ReauthProof } from '@/services'
import { Button } from '@/ui'
import { PasswordField } from '@/ui/fields/PasswordField'
import { Box } from '@/ui/layer'
import { ProofInput } from './ProofInput'
import { passwordReady, proofRefusalText } from './proof'
import { useReauthMethod } from './useReauthMethod'

/** Asks for whichever proof the account can give, and hands it to the action that needs it. */
export function ProofForm({
  testID,
  submitLabel,
  busy,
  blocked = false,
  refusal,
  onProof,
  onEdit,
}: {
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
}) {
  const { t } = useTranslation()
  const method = useReauthMethod(refusal)
  const [password, setPassword] = useState('')
  const ready = !busy && !blocked && passwordReady(password)
  const submit = () => (ready ? onProof(password) : undefined)
  const isAboutPassword = refusal?.status === 'password' || refusal?.status === 'password-required'
  return (
    <Box testID={testID} gap="$lg">
      <ProofInput
        testID={testID}
        method={method}
        disabled={busy || blocked}
        refusal={refusal}
        onProof={onProof}
      >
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
      </ProofInput>
    </Box>
  )
}
