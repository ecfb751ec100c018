import { API_BASE_URL, WEB_TRANSPORT } from '@/platform/buildSettings'
import { type PlatformName, platformName } from '@/platform/device'
import { subscribeAppForeground } from '@/platform/foreground'
import { offline } from '@/platform/offline'
import {
  type AuthRuntime,
  configureAuth,
  type FetchImpl,
  isAuthConfigured,
  isWebTransport,
} from '../request/runtime'
import {
  createMemoryTokenStore,
  createSecurePendingLogoutStore,
  createSecureRotationAttemptStore,
  createSecureTokenStore,
} from '../request/tokenStore'
import { settleTelemetrySession } from '../telemetry/controller'
import { noteUser } from '../web/browserState'
import { restoreWebSession, type WebDbHolder } from './browserBoot'
import { retryCookieLogout } from './cookieLogout'
import { followOtherTabs } from './otherTabs'
import { retryPendingLogouts, retryPendingLogoutsNow } from './pendingLogout'
import { currentSession, restoreSession } from './session'

const LOCAL_HOSTS = ['localhost', '127.0.0.1', '[::1]']

/** A browser's fetch works only as a call on the page itself, so it is never handed on unbound. */
const platformFetch: FetchImpl = (url, init) => globalThis.fetch(url, init)

let followingForeground = false
let browserStart: Promise<void> | null = null

/** Prepares the calls of the service and brings back the stored session. */
export async function initAuth(): Promise<void> {
  configureOnce()
  await restoreSession()
  // With the cookie, the browser's own start does this once it knows who is signed in.
  if (!isWebTransport()) settleTelemetrySession(false)
  void (isWebTransport() ? retryCookieLogout() : retryPendingLogouts())
  if (followingForeground) return
  followingForeground = true
  subscribeAppForeground(retryOwedLogout)
  offline.subscribe(retryOwedLogout)
}

/** The user is back, or the network may be. */
function retryOwedLogout(): void {
  void (isWebTransport() ? retryCookieLogout() : retryPendingLogoutsNow())
}

/**
 * A browser's first step, before its database opens: finds out who is signed in, and deletes the
 * database when it may hold another user's data. Where no cookie keeps the session it does nothing.
 * Calls during a run join it, and one that has succeeded holds for as long as the page.
 */
export async function settleBrowserSession(holder: WebDbHolder): Promise<void> {
  configureOnce()
  if (!isWebTransport()) return
  browserStart ??= restoreWebSession(holder).catch((error: unknown) => {
    browserStart = null
    throw error
  })
  await browserStart
}

/** For pages that open without a session and make a single anonymous call. */
export function initStandaloneAuth(): void {
  if (isAuthConfigured()) return
  const refuse = () => Promise.reject(new Error('no session on standalone page'))
  configureAuth({
    store: { read: refuse, write: refuse, clear: refuse },
    fetchImpl: platformFetch,
    baseUrl: API_BASE_URL,
  })
}

/** How this build keeps its session; throws for a build that would keep it unsafely. */
export function sessionTransport(
  platform: PlatformName,
  baseUrl: string,
  webTransport: typeof WEB_TRANSPORT,
): 'native' | 'web' {
  // Without a service there is no cookie to ask: a browser then starts like a phone.
  if (platform !== 'web' || baseUrl === '') return 'native'
  if (webTransport === 'cookie') return 'web'
  if (!LOCAL_HOSTS.includes(new URL(baseUrl).hostname)) {
    throw new Error('the device transport runs in a browser only against a service on this machine')
  }
  console.info('[auth] транспорт телефона в браузере: только для разработки и тестов')
  return 'native'
}

function configureOnce(): void {
  if (isAuthConfigured()) return
  const transport = sessionTransport(platformName, API_BASE_URL, WEB_TRANSPORT)
  configureAuth({
    transport,
    fetchImpl: platformFetch,
    baseUrl: API_BASE_URL,
    rotationAttempt: createSecureRotationAttemptStore(),
    ...(transport === 'web' ? browserStores() : deviceStores()),
  })
  if (transport !== 'web') return
  followOtherTabs()
  currentSession.subscribe(() => noteUser(currentSession.get()))
}

type SessionStores = Pick<AuthRuntime, 'store' | 'pendingLogout'>

const deviceStores = (): SessionStores => ({
  store: createSecureTokenStore(),
  pendingLogout: createSecurePendingLogoutStore(),
})

/** The page keeps its access token in memory alone; the cookie holds the rest. */
const browserStores = (): SessionStores => ({ store: createMemoryTokenStore() })
