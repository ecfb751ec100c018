import { useState } from 'react'
import type { ReauthProof } from '@/services'
import { AppText } from '@/ui'
import { PasswordField } from '@/ui/fields/PasswordField'
import { ConfirmCard } from '@/ui/lists/ConfirmCard'
import { ProofInput } from './ProofInput'
import { passwordReady } from './proof'
import type { useReauthMethod } from './useReauthMethod'

/** Asks whether something shall go, and for the password or the sign-in at Google that this takes. */
export function ConfirmWithProof({
  testID,
  method,
  password: { hint, wrong, ...field },
  refusal,
  onProof,
  onEdit,
  ...question
}: {
  testID: string
  method: ReturnType<typeof useReauthMethod>
  password: { testID: string; label: string; hint: string; wrong: string }
  title: string
  body: string
  action: string
  busy: boolean
  /** What came of the last proof. */
  refusal: { status: string } | null
  /** The refusal in words, unless it shows where the proof is given. */
  error: string | null
  errorID: string
  onProof: (proof: ReauthProof) => unknown
  /** The password is being changed, so a refusal no longer speaks of it. */
  onEdit: () => void
  onCancel: () => void
}) {
  const { busy } = question
  const [password, setPassword] = useState('')
  const ready = !busy && passwordReady(password)
  const submit = () => (ready ? onProof(password) : undefined)
  return (
    <ConfirmCard
      testID={`${testID}-confirm`}
      {...question}
      ready={ready}
      onConfirm={method === 'password' ? submit : undefined}
    >
      <ProofInput
        testID={testID}
        method={method}
        disabled={busy}
        refusal={refusal}
        onProof={onProof}
      >
        <AppText color="$textSecondary">{hint}</AppText>
        <PasswordField
          {...field}
          autoFocus
          disabled={busy}
          value={password}
          onChangeText={(text) => {
            setPassword(text)
            onEdit()
          }}
          onSubmitEditing={submit}
          error={refusal?.status === 'password' ? wrong : undefined}
        />
      </ProofInput>
    </ConfirmCard>
  )
}
