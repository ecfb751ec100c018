import { useEffect, useState } from 'react'
import { useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import { currentSession } from '@/services'
import { pendingJoin } from '@/shell/joinLink/pendingJoin'
import { useCodeInAddress, useLinkInAddress } from '@/shell/joinLink/useLinkInAddress'
import { openLogin, openRegister } from '@/shell/navigation/auth'
import { goToJoinSpace } from '@/shell/navigation/space'
import { useCloseScreen } from '@/shell/navigation/useCloseScreen'
import { AppText, Button, Notice, ScreenHeader } from '@/ui'
import { Buttons } from '@/ui/controls/Buttons'
import { Box } from '@/ui/layer'
import { SafeBottom } from '@/ui/page/SafeBottom'
import { SpaceJoinForm } from './SpaceJoinForm'

const forgetLink = () => pendingJoin.set(null)

/** Where a join link leads: to the form with its code, by way of a sign-in if need be. */
export const JoinLinkScreen = () => (
  <SafeBottom>
    <LinkedJoin />
  </SafeBottom>
)

function LinkedJoin() {
  const { t } = useTranslation()
  const close = useCloseScreen()
  const signedIn = useStore(currentSession) !== null
  const kept = useStore(pendingJoin)
  const pending = useLinkInAddress() ?? kept
  // Once joined the link is used up, but the form still waits for the space.
  const [link, setLink] = useState(pending)
  if (pending && pending !== link) setLink(pending)
  useEffect(() => forgetLink, [])

  const code = link?.kind === 'code' ? link.code : null
  useCodeInAddress(signedIn, code)

  if (signedIn && code) return <SpaceJoinForm key={code} linkCode={code} onJoined={forgetLink} />
  return (
    <Box flex={1} bg="$background" p="$lg" gap="$lg">
      <ScreenHeader testID="join-link-header" title={t('space.joinLink.title')} onBack={close} />
      {code ? (
        <>
          <AppText testID="join-link-sign-in">{t('space.joinLink.signInBody')}</AppText>
          <Buttons>
            <Button testID="join-link-login" onPress={openLogin}>
              {t('auth.loginAction')}
            </Button>
            <Button testID="join-link-register" variant="tonal" onPress={openRegister}>
              {t('auth.registerAction')}
            </Button>
          </Buttons>
        </>
      ) : (
        <>
          <Notice testID="join-link-invalid" tone="danger" text={t('space.joinLink.invalid')} />
          <Buttons>
            <Button testID="join-link-manual" variant="tonal" onPress={goToJoinSpace}>
              {t('space.joinLink.enterManually')}
            </Button>
          </Buttons>
        </>
      )}
    </Box>
  )
}
