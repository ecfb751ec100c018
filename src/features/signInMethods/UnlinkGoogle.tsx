import { useState } from 'react'
import type { SignInMethodsResponse } from '@/core'
import { useTranslation } from '@/i18n'
import { AppText, Button, Card, LiveRegion, Notice } from '@/ui'
import { Buttons } from '@/ui/controls/Buttons'
import { PasswordField } from '@/ui/fields/PasswordField'
import { passwordReady } from '../identity/proof'
import { type UnlinkFailure, unlink, unlinkNotice } from './googleLink'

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
  const [busy, setBusy] = useState(false)
  const [refusal, setRefusal] = useState<UnlinkFailure | null>(null)
  const ready = !busy && passwordReady(password)
  const notice = refusal && unlinkNotice(refusal, t)

  async function submit(): Promise<void> {
    if (!ready) return
    setBusy(true)
    setRefusal(null)
    const result = await unlink(password)
    setBusy(false)
    if (result.status === 'done') onDone(result.methods)
    else setRefusal(result)
  }

  return (
    <Card testID="sign-in-methods-confirm" gap="$lg">
      <AppText size="$titleS" role="heading" aria-level={2}>
        {t('signInMethods.unlinkTitle')}
      </AppText>
      <AppText>{t('signInMethods.unlinkBody')}</AppText>
      <AppText color="$textSecondary">{t('signInMethods.unlinkPasswordHint')}</AppText>
      <PasswordField
        testID="sign-in-methods-password-input"
        label={t('signInMethods.unlinkPassword')}
        autoFocus
        disabled={busy}
        value={password}
        onChangeText={(text) => {
          setPassword(text)
          setRefusal(null)
        }}
        onSubmitEditing={submit}
        error={refusal?.status === 'password' ? t('signInMethods.passwordInvalid') : undefined}
      />
      <LiveRegion position={notice ? 'relative' : 'absolute'}>
        {notice && <Notice testID="sign-in-methods-error" tone="danger" text={notice} />}
      </LiveRegion>
      <Buttons>
        <Button
          testID="sign-in-methods-confirm-submit"
          variant="danger"
          busy={busy}
          disabled={!ready}
          onPress={submit}
        >
          {t('signInMethods.unlinkAction')}
        </Button>
        <Button
          testID="sign-in-methods-confirm-cancel"
          variant="text"
          disabled={busy}
          onPress={onCancel}
        >
          {t('common.cancel')}
        </Button>
      </Buttons>
    </Card>
  )
}
