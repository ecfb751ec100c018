import { useState } from 'react'
import type { SignInMethodsResponse } from '@/core'
import { useTranslation } from '@/i18n'
import { type ReauthProof, useRemoteAction } from '@/services'
import { AppText, Button } from '@/ui'
import { ConfirmWithProof } from '../identity/ConfirmWithProof'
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
  const { busy, refusal, run, forget } = useRemoteAction<Unlinked>()

  async function attempt(proof: ReauthProof): Promise<void> {
    const result = await run(() => unlink(proof))
    if (result?.status === 'done') onDone(result.methods)
  }

  return (
    <ConfirmWithProof
      testID="sign-in-methods"
      title={t('signInMethods.unlinkTitle')}
      body={t('signInMethods.unlinkBody')}
      method="password"
      password={{
        testID: 'sign-in-methods-password-input',
        label: t('signInMethods.unlinkPassword'),
        hint: t('signInMethods.unlinkPasswordHint'),
        wrong: t('signInMethods.passwordInvalid'),
      }}
      action={t('signInMethods.unlinkAction')}
      busy={busy}
      refusal={refusal}
      error={refusal && unlinkNotice(refusal, t)}
      errorID="sign-in-methods-error"
      onProof={attempt}
      onEdit={forget}
      onCancel={onCancel}
    />
  )
}
