import { useSegments } from 'expo-router'
import { useEffect, useState } from 'react'
import { useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import {
  clockSkewAlert,
  dismissSignedOutNotice,
  loadSignedOutNotice,
  signedOutNotice,
} from '@/services'
import { openLogin } from '../navigation/auth'
import { StatusBanner } from './StatusBanner'

function signInAgain(): void {
  dismissSignedOutNotice()
  openLogin()
}

/** Tells that the service ended the session, and leads back to the sign-in. */
export function SignedOutBar() {
  const { t } = useTranslation()
  const noticed = useStore(signedOutNotice)
  const isSigningIn = useSegments()[0] === '(auth)'
  useEffect(() => {
    void loadSignedOutNotice()
  }, [])
  return (
    <StatusBanner
      testID="signed-out-bar"
      tone="neutral"
      hidden={!noticed || isSigningIn}
      title={t('auth.signedOut.body')}
      detail={t('auth.signedOut.action')}
      onPress={signInAgain}
      live
    />
  )
}

/** How long a new screen stands before its live regions are filled. */
const LIVE_ARM_MS = 150

/** False at first, so that what already stands is announced as something new a moment later. */
function useLiveArmed(): boolean {
  const [armed, setArmed] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setArmed(true), LIVE_ARM_MS)
    return () => clearTimeout(timer)
  }, [])
  return armed
}

/** Warns that the device's clock would date new transactions wrongly. */
export function ClockSkewBar() {
  const { t } = useTranslation()
  const skew = useStore(clockSkewAlert)
  const armed = useLiveArmed()
  const title = skew?.ahead ? 'sync.clockSkew.ahead' : 'sync.clockSkew.behind'
  return (
    <StatusBanner
      testID="clock-skew-bar"
      titleTestID="clock-skew-text"
      tone="warning"
      hidden={skew === null}
      title={skew ? t(title, { n: skew.hours }) : ''}
      announce={armed}
    />
  )
}
