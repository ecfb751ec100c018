import { useState } from 'react'
import { type PlainMessageKey, useTranslation } from '@/i18n'
import type { ReauthProof } from '@/services'
import { closeDeletion } from '@/shell/navigation/deletion'
import { erasePersonalData, eraseUserAccount } from '@/sync'
import { AppText, Button, Card, LiveRegion, Notice } from '@/ui'
import { Buttons } from '@/ui/controls/Buttons'
import { PasswordField } from '@/ui/fields/PasswordField'
import { showConfirm } from '@/ui/layers/confirmStore'
import { PushedScreen } from '@/ui/page/PushedScreen'
import { GoogleConfirm } from '../identity/GoogleConfirm'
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

/** Erases the account or the personal budget, once its owner has proved who they are and confirmed. */
function DeletionScreen({ kind }: { kind: keyof typeof KINDS }) {
  const { t } = useTranslation()
  const { method, requireGoogle } = useReauthMethod()
  const [password, setPassword] = useState('')
  const [passwordMissing, setPasswordMissing] = useState(false)
  const [busy, setBusy] = useState(false)
  const [refusal, setRefusal] = useState<ErasureRefusal | null>(null)
  const [erased, setErased] = useState(false)
  const name = `deletion-${kind}`
  const notice = refusal && refusalNotice(refusal, t)

  async function erase(proof: ReauthProof): Promise<void> {
    setBusy(true)
    setRefusal(null)
    try {
      await KINDS[kind].erase(proof)
      setErased(true)
      setPassword('')
    } catch (error) {
      const refused = erasureRefusalOf(error)
      setRefusal(refused)
      if (refused.status === 'password' || refused.status === 'google-required') setPassword('')
      if (refused.status === 'google-required') requireGoogle()
    }
    setBusy(false)
  }

  const confirm = (proof: ReauthProof) => {
    showConfirm({
      testID: `${name}-confirm`,
      title: t(`deletion.${kind}.confirmTitle`),
      message: t(`deletion.${kind}.confirmBody`),
      buttons: [
        { text: t('common.cancel'), tone: 'primary', role: 'cancel' },
        { text: t(`deletion.${kind}.action`), tone: 'danger', onPress: () => erase(proof) },
      ],
    })
  }

  const submit = () => {
    if (busy) return
    if (passwordReady(password)) confirm(password)
    else setPasswordMissing(true)
  }

  const type = (text: string) => {
    setPassword(text)
    setPasswordMissing(false)
    if (refusal?.status === 'password') setRefusal(null)
  }

  return (
    <PushedScreen
      testID={name}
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
      {method === 'checking' && (
        <AppText testID={`${name}-checking`} color="$textSecondary">
          {t('auth.reauth.checking')}
        </AppText>
      )}
      {method === 'google' && (
        <GoogleConfirm
          testID={`${name}-google`}
          disabled={busy}
          refusal={refusal}
          onProof={confirm}
        />
      )}
      {method === 'password' && (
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
      )}
      <LiveRegion position={notice || erased ? 'relative' : 'absolute'} gap="$md">
        {notice && <Notice testID={`${name}-refusal`} tone="danger" text={notice} />}
        {kind === 'personal' && erased && (
          <Notice
            testID="deletion-personal-done"
            tone="neutral"
            text={t('deletion.personal.done')}
          />
        )}
      </LiveRegion>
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
    </PushedScreen>
  )
}

export const EraseAccountScreen = () => <DeletionScreen kind="account" />
export const ErasePersonalDataScreen = () => <DeletionScreen kind="personal" />
