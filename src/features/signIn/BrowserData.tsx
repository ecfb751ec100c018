import { type Translate, useTranslation } from '@/i18n'
import { errorName } from '@/platform/errorText'
import { useStore } from '@/platform/store'
import { currentSession, hasBrowserData, isWebTransport, signedOutNotice } from '@/services'
import { eraseBrowserData } from '@/sync'
import { Notice } from '@/ui'
import { TextLink } from '@/ui/controls/TextLink'
import { showConfirm } from '@/ui/layers/confirmStore'

/*
 * When the service ends a session, the browser keeps the user's data for their next sign-in. On a
 * phone the data stays anyway, and the app itself tells of the end.
 */

export function SignedOutLine() {
  const { t } = useTranslation()
  const noticed = useStore(signedOutNotice)
  if (!noticed || !isWebTransport()) return null
  return <Notice testID="signed-out-line" tone="neutral" text={t('auth.signedOut.bodyWeb')} />
}

/** For someone who won't sign in again here, and wants nothing left behind. */
export function EraseBrowserData() {
  const { t } = useTranslation()
  const isSignedIn = useStore(currentSession) !== null
  if (isSignedIn || !hasBrowserData()) return null
  return (
    <TextLink testID="erase-browser-data" onPress={() => askToErase(t)}>
      {t('auth.eraseBrowserData.link')}
    </TextLink>
  )
}

function askToErase(t: Translate): void {
  showConfirm({
    testID: 'erase-browser-data-confirm',
    title: t('auth.eraseBrowserData.title'),
    message: t('auth.eraseBrowserData.body'),
    buttons: [
      { text: t('common.cancel'), tone: 'tonal', role: 'cancel' },
      { text: t('auth.eraseBrowserData.action'), tone: 'danger', onPress: erase },
    ],
  })
}

async function erase(): Promise<void> {
  try {
    await eraseBrowserData()
  } catch (error) {
    // A screen of its own tells the user, and how to go on.
    console.error('[auth] данные браузера не стёрты', errorName(error))
  }
}
