import { useState } from 'react'
import { useTranslation } from '@/i18n'
import { errorName } from '@/platform/errorText'
import { useStore } from '@/platform/store'
import { currentSession, googleProviderSupported, isWebTransport } from '@/services'
import { openLogin, openRegister } from '@/shell/navigation/auth'
import { signOut, uploadQueueCount } from '@/sync'
import { AppText, Button, Card } from '@/ui'
import { Row } from '@/ui/layer'
import { showAlert } from '@/ui/layers/alert'
import { ErrorText } from '@/ui/states/ErrorText'
import { useWebDense } from '@/ui/theme/wide'
import { signOutQuestion } from './signOutQuestion'

export function AccountCard() {
  const { t } = useTranslation()
  const session = useStore(currentSession)
  return (
    <Card gap="$md">
      <AppText size="$titleS" family="$heading" role="heading" aria-level={2}>
        {t('auth.sectionTitle')}
      </AppText>
      {session ? <SignedIn email={session.email} /> : <SignedOut />}
    </Card>
  )
}

function SignedOut() {
  const { t } = useTranslation()
  return (
    <>
      <AppText size="$label" color="$textSecondary">
        {t('auth.anonymousHint')}
      </AppText>
      <Row gap="$sm" flexWrap="wrap">
        <Button flexGrow={1} onPress={openLogin}>
          {t('auth.loginAction')}
        </Button>
        <Button flexGrow={1} variant="tonal" onPress={openRegister}>
          {t('auth.registerAction')}
        </Button>
      </Row>
    </>
  )
}

function SignedIn({ email }: { email: string }) {
  const { t } = useTranslation()
  const dense = useWebDense()
  const [leaving, setLeaving] = useState(false)
  const [incomplete, setIncomplete] = useState(false)

  async function leave() {
    setLeaving(true)
    setIncomplete(false)
    try {
      await signOut()
    } catch (error) {
      console.warn('[auth] выход не завершён', errorName(error))
      setIncomplete(true)
    }
    setLeaving(false)
  }

  async function ask() {
    const question = signOutQuestion(t, {
      erasesData: isWebTransport(),
      // Both questions warn of the loss, this number only names its size.
      unsent: await uploadQueueCount().catch(() => 0),
      hasGoogle: googleProviderSupported(),
    })
    // The button hears no second press until this is answered. Disabled, it would lose the keyboard.
    const sure = await new Promise<boolean>((answer) =>
      showAlert(question.title, question.body, [
        { text: question.cancel, style: 'cancel', onPress: () => answer(false) },
        { text: question.action, style: 'destructive', onPress: () => answer(true) },
      ]),
    )
    if (sure) await leave()
  }

  return (
    <>
      <AppText size="$label" color="$textSecondary">
        {email}
      </AppText>
      <Button
        variant="danger"
        disabled={leaving}
        alignSelf={dense ? 'flex-start' : 'stretch'}
        onPress={ask}
      >
        {t('auth.signOutAction')}
      </Button>
      <ErrorText
        testID="sign-out-incomplete"
        text={incomplete ? t('auth.signOutIncomplete') : null}
      />
    </>
  )
}
