import { useState } from 'react'
import type { SignInMethodsResponse } from '@/core'
import { useTranslation } from '@/i18n'
import { useRemoteAction } from '@/services'
import { AppText, Button } from '@/ui'
import { PasswordField } from '@/ui/fields/PasswordField'
import { ConfirmCard } from '@/ui/lists/ConfirmCard'
import { passwordReady } from '../identity/proof'
import { type Unlinked, unlink, unlinkNotice } from './googleLink'

type Done = (methods: SignInMethodsResponse) => void

/** Takes Google off an account that has a password, which is asked for. */
export function UnlinkGoogle({ onDone }: { onDone: Done }) {
  const { t } = useTranslation()
  const [confirming, setConfirming] = useState(false)
  if (confirming) return <Confirmation onCancel={() => setConfirming(false)} onDone={onDone} />
  return (
    <>
      <AppText color="$textSecondary">{t('signInMethods.googleNotYou')}</AppText>
      <Button testID="sign-in-methods-unlink" variant="danger" onPress={() => setConfirming(true)}>
        {t('signInMethods.unlink')}
      </Button>
    </>
  )
}

function Confirmation({ onCancel, onDone }: { onCancel: () => void; onDone: Done }) {
  const { t } = useTranslation()
  const [password, setPassword] = useState('')
  const { busy, refusal, run, forget } = useRemoteAction<Unlinked>()
  const ready = !busy && passwordReady(password)

  async function submit(): Promise<void> {
    if (!ready) return
    const result = await run(() => unlink(password))
    if (result?.status === 'done') onDone(result.methods)
  }

  return (
    <ConfirmCard
      testID="sign-in-methods-confirm"
      title={t('signInMethods.unlinkTitle')}
      body={t('signInMethods.unlinkBody')}
      error={refusal && unlinkNotice(refusal, t)}
      errorID="sign-in-methods-error"
      action={t('signInMethods.unlinkAction')}
      busy={busy}
      ready={ready}
      onConfirm={submit}
      onCancel={onCancel}
    >
      <AppText color="$textSecondary">{t('signInMethods.unlinkPasswordHint')}</AppText>
      <PasswordField
        testID="sign-in-methods-password-input"
        label={t('signInMethods.unlinkPassword')}
        autoFocus
        disabled={busy}
        value={password}
        onChangeText={(text) => {
          setPassword(text)
          forget()
        }}
        onSubmitEditing={submit}
        error={refusal?.status === 'password' ? t('signInMethods.passwordInvalid') : undefined}
      />
    </ConfirmCard>
  )
}
