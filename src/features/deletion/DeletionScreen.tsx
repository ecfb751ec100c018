import { useState } from 'react'
import { type PlainMessageKey, useTranslation } from '@/i18n'
import { type ReauthProof, useRemoteAction } from '@/services'
import { closeDeletion } from '@/shell/navigation/deletion'
import { erasePersonalData, eraseUserAccount } from '@/sync'
import { AppText, Button, Card } from '@/ui'
import { Buttons } from '@/ui/controls/Buttons'
import { PasswordField } from '@/ui/fields/PasswordField'
import { useConfirm } from '@/ui/layers/useConfirm'
import { PushedScreen } from '@/ui/page/PushedScreen'
import { LiveNotice } from '@/ui/states/LiveNotice'
import { OfOneUser } from '../identity/OfOneUser'
import { ProofInput } from '../identity/ProofInput'
import { passwordReady } from '../identity/proof'
import { useReauthMethod } from '../identity/useReauthMethod'
import { type ErasureRefusal, erasureRefusalOf, refusalNotice } from './refusal'

const KINDS = {
  account: {
    erase: eraseUserAccount,
    consequences: [
      'deletion.account.body',
      'deletion.account.spaces',
      'deletion.account.device',
      'deletion.account.after',
    ],
  },
  personal: {
    erase: erasePersonalData,
    consequences: [
      'deletion.personal.body',
      'deletion.personal.stays',
      'deletion.personal.backups',
    ],
  },
} as const satisfies Record<string, { erase: object; consequences: readonly PlainMessageKey[] }>

type Kind = keyof typeof KINDS

/** Erases the account or the personal budget, once its owner has proved who they are and confirmed. */
function DeletionScreen({ kind }: { kind: Kind }) {
  const { t } = useTranslation()
  return (
    <PushedScreen
      testID={`deletion-${kind}`}
      title={t(`deletion.${kind}.title`)}
      backLabel={t('deletion.back')}
      onBack={closeDeletion}
    >
      <Card gap="$md">
        {KINDS[kind].consequences.map((key) => (
          <AppText key={key} color="$textSecondary">
            {t(key)}
          </AppText>
        ))}
      </Card>
      <OfOneUser>
        <Deletion kind={kind} />
      </OfOneUser>
    </PushedScreen>
  )
}

function Deletion({ kind }: { kind: Kind }) {
  const { t } = useTranslation()
  const ask = useConfirm()
  const { busy, refusal, run, forget } = useRemoteAction<{ status: 'done' } | ErasureRefusal>()
  const method = useReauthMethod(refusal)
  const [password, setPassword] = useState('')
  const [passwordMissing, setPasswordMissing] = useState(false)
  const [erased, setErased] = useState(false)
  const name = `deletion-${kind}`

  async function erase(proof: ReauthProof): Promise<void> {
    setErased(false)
    const result = await run(() => KINDS[kind].erase(proof).then(() => DONE, erasureRefusalOf))
    if (result?.status === 'done') setErased(true)
    if (result?.status === 'done' || result?.status === 'password') setPassword('')
  }

  const confirm = (proof: ReauthProof) =>
    ask({
      testID: `${name}-confirm`,
      title: t(`deletion.${kind}.confirmTitle`),
      message: t(`deletion.${kind}.confirmBody`),
      buttons: [
        { text: t('common.cancel'), tone: 'primary', role: 'cancel' },
        { text: t(`deletion.${kind}.action`), tone: 'danger', onPress: () => erase(proof) },
      ],
    })

  const submit = () => {
    if (busy) return
    if (passwordReady(password)) confirm(password)
    else setPasswordMissing(true)
  }

  const type = (text: string) => {
    setPassword(text)
    setPasswordMissing(false)
    if (refusal?.status === 'password') forget()
  }

  return (
    <>
      <ProofInput testID={name} method={method} disabled={busy} refusal={refusal} onProof={confirm}>
        <PasswordField
          testID={`${name}-password`}
          label={t('deletion.password')}
          disabled={busy}
          value={password}
          onChangeText={type}
          onSubmitEditing={submit}
          error={
            passwordMissing
              ? t('deletion.passwordRequired')
              : refusal?.status === 'password'
                ? t('deletion.passwordInvalid')
                : undefined
          }
        />
      </ProofInput>
      <LiveNotice testID={`${name}-refusal`} text={refusal && refusalNotice(refusal, t)} />
      <LiveNotice
        testID="deletion-personal-done"
        tone="neutral"
        text={kind === 'personal' && erased ? t('deletion.personal.done') : null}
      />
      {method === 'password' && (
        <Buttons>
          <Button
            testID={`${name}-submit`}
            variant="danger"
            busy={busy}
            disabled={busy || !passwordReady(password)}
            onPress={submit}
          >
            {t(`deletion.${kind}.action`)}
          </Button>
        </Buttons>
      )}
    </>
  )
}

const DONE = { status: 'done' } as const

export const EraseAccountScreen = () => <DeletionScreen kind="account" />
export const ErasePersonalDataScreen = () => <DeletionScreen kind="personal" />
