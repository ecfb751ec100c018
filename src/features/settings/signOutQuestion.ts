import type { Translate } from '@/i18n'

/** What to ask before signing out, by what the user would lose. */
export function signOutQuestion(
  t: Translate,
  device: {
    /** A browser keeps no data of someone who isn't signed in. */
    erasesData: boolean
    /** Entries that the service doesn't have yet. */
    unsent: number
    hasGoogle: boolean
  },
) {
  if (device.erasesData && device.unsent > 0) {
    return {
      title: t('auth.unsent.title'),
      body: t('auth.unsent.body', { count: device.unsent }),
      cancel: t('auth.unsent.stay'),
      action: t('auth.unsent.signOutAnyway'),
    }
  }
  const body = t(device.erasesData ? 'auth.signOutConfirmBodyWeb' : 'auth.signOutConfirmBody')
  return {
    title: t('auth.signOutConfirmTitle'),
    body: device.hasGoogle ? `${body}\n\n${t('auth.google.signOutHint')}` : body,
    cancel: t('common.cancel'),
    action: t('auth.signOutAction'),
  }
}
