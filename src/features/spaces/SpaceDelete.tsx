import { useState } from 'react'
import { SPACE_NAME_MAX } from '@/core'
import type { SpaceRecord } from '@/data/schema/records'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { useTranslation } from '@/i18n'
import { deleteSpace, type ProofRefusal, proofRefusalOf, type ReauthProof } from '@/services'
import { AppText, Button, Card, Field, Notice, SectionHeader } from '@/ui'
import { Buttons } from '@/ui/controls/Buttons'
import { PasswordField } from '@/ui/fields/PasswordField'
import { switchScope } from '@/ui/scope/switchScope'
import { ProofInput } from '../identity/ProofInput'
import { passwordReady, spaceNameConfirmed } from '../identity/proof'
import { useReauthMethod } from '../identity/useReauthMethod'

/** Deletes the shared budget for all its members, once the owner has typed its name and proved it. */
export function SpaceDelete({
  space,
  onDelete,
  onCancel,
}: {
  space: SpaceRecord
  /** Runs the deletion, and tells why it failed. */
  onDelete: (remove: () => Promise<void>) => Promise<void>
  onCancel: () => void
}) {
  const { t } = useTranslation()
  const [name, setName] = useState('')
  const [password, setPassword] = useState('')
  const [isBusy, setBusy] = useState(false)
  const [refusal, setRefusal] = useState<ProofRefusal | null>(null)
  const method = useReauthMethod(refusal)
  const isNamed = spaceNameConfirmed(name, space.name)

  const remove = async (proof: ReauthProof) => {
    setRefusal(null)
    setBusy(true)
    await onDelete(async () => {
      try {
        await deleteSpace(space.id, proof)
      } catch (error) {
        const refused = proofRefusalOf(error)
        // All that doesn't concern the proof is told with the other actions.
        if (!refused || refused.status === 'limited') throw error
        setRefusal(refused)
        setPassword('')
        return
      }
      await switchScope(PERSONAL_SCOPE)
    })
    setBusy(false)
  }
  const isReady = isNamed && passwordReady(password) && !isBusy
  const removeWithPassword = () => (isReady ? remove(password) : undefined)

  return (
    <Card testID="space-delete" gap="$lg">
      <SectionHeader title={t('deletion.space.title')} />
      <AppText>{t('deletion.space.body', { space: space.name })}</AppText>
      <Notice
        testID="space-delete-partner-unsent"
        tone="warning"
        text={t('deletion.space.partnerUnsent')}
      />
      <Field
        testID="space-delete-name"
        label={t('deletion.space.typeName')}
        maxLength={SPACE_NAME_MAX}
        autoComplete="off"
        disabled={isBusy}
        value={name}
        onChangeText={setName}
      />
      <ProofInput
        testID="space-delete"
        method={method}
        disabled={isBusy || !isNamed}
        refusal={refusal}
        onProof={remove}
      >
        <PasswordField
          testID="space-delete-password"
          label={t('deletion.password')}
          disabled={isBusy}
          value={password}
          onChangeText={(typed) => {
            setPassword(typed)
            setRefusal(null)
          }}
          onSubmitEditing={removeWithPassword}
          error={refusal ? t('deletion.passwordInvalid') : undefined}
        />
      </ProofInput>
      <Buttons>
        {method === 'password' && (
          <Button
            testID="space-delete-confirm"
            variant="danger"
            busy={isBusy}
            disabled={!isReady}
            onPress={removeWithPassword}
          >
            {t('deletion.space.confirm')}
          </Button>
        )}
        <Button variant="text" disabled={isBusy} onPress={onCancel}>
          {t('common.cancel')}
        </Button>
      </Buttons>
    </Card>
  )
}
