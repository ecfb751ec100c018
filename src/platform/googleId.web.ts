import { onHomeScreen } from './device.web'
import type { GoogleId, GoogleIdResult } from './googleId.ts'
import { sleep } from './patience'
import { randomUuid } from './random'

export type { GoogleId, GoogleIdResult } from './googleId.ts'

/** An empty page of ours to which Google sends the popup back, with the token in the fragment. */
const RETURN_PAGE = '/google-sign-in.html'
const POLL_MS = 200

/**
 * Asks Google in a popup and reads the answer off its address, so that no script of another party
 * ever runs beside the user's data. None where popups can't come back: in Node, and in an iPhone's
 * Home Screen app.
 */
export function findGoogleId(): GoogleId | null {
  const page = globalThis.window
  if (!page || onHomeScreen()) return null
  let popup: Window | null = null
  return {
    openWindow() {
      popup = page.open('', 'google-sign-in', 'popup,width=480,height=640')
      return () => popup?.close()
    },
    getIdToken: async (webClientId, nonce) =>
      popup
        ? askInPopup(popup, page.location.origin, webClientId, nonce)
        : { kind: 'failed', reason: 'popup-blocked' },
    // The page keeps nothing of the Google account.
    signOut: async () => {},
  }
}

async function askInPopup(
  popup: Window,
  origin: string,
  clientId: string,
  nonce: string,
): Promise<GoogleIdResult> {
  const state = randomUuid()
  const question = new URLSearchParams({
    client_id: clientId,
    nonce,
    state,
    response_type: 'id_token',
    scope: 'openid email',
    prompt: 'select_account',
    redirect_uri: origin + RETURN_PAGE,
  })
  popup.location.replace(`https://accounts.google.com/o/oauth2/v2/auth?${question}`)

  for (;;) {
    await sleep(POLL_MS)
    if (popup.closed) return { kind: 'cancelled' }
    const answer = answerOf(popup)
    if (answer) return readAnswer(answer, state)
  }
}

/** The fragment of the return page; null while the popup is still with Google. */
function answerOf(popup: Window): URLSearchParams | null {
  try {
    const { pathname, hash } = popup.location
    return pathname === RETURN_PAGE ? new URLSearchParams(hash.slice(1)) : null
  } catch {
    return null
  }
}

/** Reads Google's answer, which counts only when it is the answer to our own question. */
function readAnswer(answer: URLSearchParams, state: string): GoogleIdResult {
  const idToken = answer.get('id_token')
  if (answer.get('state') !== state) return { kind: 'failed', reason: 'state-mismatch' }
  if (idToken) return { kind: 'token', idToken }
  if (answer.get('error') === 'access_denied') return { kind: 'cancelled' }
  return { kind: 'failed', reason: answer.get('error') ?? 'no-token' }
}
