/*
 * Puts the whole service together and starts it on a local port. One backend is built from the
 * settings and handed to every group of routes, so they all work on the same accounts, sessions
 * and rows. The control object gets the backend, the assistants and the sync as well, and is
 * reachable both directly, through the returned Service, and by routes of its own. The promise
 * resolves once the server is listening.
 */
import { createServer } from 'node:http'
import { accountRoutes } from './accountCalls'
import { createAssistants } from './assistants'
import { createBackend, type ServiceSettings } from './backend'
import { contributionRoutes } from './contributions'
import { type Control, controlRoutes, createControl } from './control'
import { googleRoutes } from './googleSignIn'
import { createListener } from './http'
import { pushRoutes } from './push'
import { publishRates, rateRoutes } from './rates'
import { reportRoutes } from './reports'
import { sessionRoutes } from './sessionCalls'
import { signInRoutes } from './signIn'
import { spaceRoutes } from './spaces'
import { createSync } from './sync'
import { uploadRoutes } from './uploads'

/**
 * Port 0 lets the operating system pick a free port, so several services can run side by side; the
 * real number is read back after listening.
 */
const DEFAULTS: ServiceSettings = {
  port: 0,
  webOrigin: 'http://localhost:8080',
  accessTokenMs: 60_000,
  rateDays: 10,
  googleEnabled: true,
  onMail: () => {},
}

export type Service = {
  /** The API's address. */
  url: string
  /** The sync service's address. */
  syncUrl: string
  control: Control
  close(): Promise<void>
}

/** Starts a service that holds everything in memory and listens on this machine alone. */
export async function startService(options: Partial<ServiceSettings> = {}): Promise<Service> {
  const backend = createBackend({ ...DEFAULTS, ...options })
  const { faults, rows, settings } = backend
  // Done before the server listens, so the first client already finds the rates.
  publishRates(rows, settings.rateDays)
  const assistants = createAssistants(backend)
  const sync = createSync(backend)
  const control = createControl(backend, assistants, sync)
  const routes = [
    ...signInRoutes(backend),
    ...googleRoutes(backend),
    ...sessionRoutes(backend),
    ...accountRoutes(backend),
    ...spaceRoutes(backend),
    ...contributionRoutes(backend),
    ...rateRoutes(backend),
    ...pushRoutes(backend),
    ...reportRoutes(backend),
    ...assistants.routes,
    ...uploadRoutes(backend),
    ...sync.routes,
    ...controlRoutes(control),
  ]

  const server = createServer(createListener(routes, faults, settings.webOrigin))
  await new Promise<void>((resolve, reject) => {
    // A failure to listen, such as a port in use, rejects the promise instead of surfacing as an
    // uncaught error event.
    server.once('error', reject).listen(settings.port, '127.0.0.1', resolve)
  })
  const address = server.address()
  // The address is null when nothing listens and a string for a pipe; this also narrows the type
  // for the port below.
  if (address === null || typeof address === 'string') throw new Error('no port')
  // "localhost", so that a page served from there counts as the same site and sends its cookie.
  const url = `http://localhost:${address.port}`
  return {
    url,
    syncUrl: url,
    control,
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve())
        // Without this, close would wait for connections that are still open, such as a
        // long-running response.
        server.closeAllConnections()
      }),
  }
}
