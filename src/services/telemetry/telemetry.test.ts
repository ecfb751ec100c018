import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Kv } from '@/platform/kv'
import type { CrashSinkOptions } from './crashSink'

const stored = vi.hoisted(() => ({ items: new Map<string, string>(), broken: '' }))

vi.mock('@/platform/kv', () => ({
  createPlatformKv: (): Kv => ({
    async get(key) {
      if (key === stored.broken) throw new Error('keystore locked')
      return stored.items.get(key) ?? null
    },
    async set(key, value) {
      stored.items.set(key, value)
    },
    async remove(key) {
      stored.items.delete(key)
    },
  }),
}))

const CRASH = 'kavro.crash-reports-consent'
const USAGE = 'kavro.usage-stats-consent'

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

afterEach(() => {
  stored.items.clear()
  stored.broken = ''
  vi.restoreAllMocks()
})

const settled = () => new Promise((resolve) => setTimeout(resolve))

/** A freshly started process with recording sinks. */
async function freshTelemetry(platform: 'android' | 'web' = 'android') {
  vi.resetModules()
  const consent = await import('./consent')
  const { createTelemetry } = await import('./controller')
  const log: string[] = []
  const made: CrashSinkOptions[] = []
  const telemetry = createTelemetry({
    platform,
    sentryDsn: 'https://key@sentry.example/1',
    posthogKey: 'project',
    posthogHost: 'https://stats.example',
    async crash(options) {
      made.push(options)
      return {
        captureException: (error) => log.push(`crash ${error}`),
        navigation: (from, to) => log.push(`${from} -> ${to}`),
        stop: () => log.push('crash stopped'),
      }
    },
    analytics: async () => ({
      capture: (event, { platform: _, app_version, locale, ...props }) =>
        log.push([event, ...Object.values(props)].join(' ')),
      reset: () => log.push('reset'),
      stop: () => log.push('stats stopped'),
    }),
    forgetInstallation: async () => void log.push('id forgotten'),
  })
  return { ...consent, ...telemetry, log, made }
}

it.each([
  ['granted', [true], []],
  [null, [false], ['id forgotten']],
  ['denied', [], ['id forgotten']],
  ['unreadable', [], ['id forgotten']],
])('crash consent %s: native handling %j', async (value, native, log) => {
  if (value === 'unreadable') stored.broken = CRASH
  else if (value) stored.items.set(CRASH, value)
  const telemetry = await freshTelemetry()
  telemetry.startTelemetry()
  expect(telemetry.made).toEqual([])
  await telemetry.loadTelemetryConsent()
  expect(telemetry.made.map((options) => options.native)).toEqual(native)
  expect(telemetry.log).toEqual(log)
})

it('stops with a withdrawn consent, and never returns to native handling in the same run', async () => {
  stored.items.set(CRASH, 'granted')
  const telemetry = await freshTelemetry()
  telemetry.startTelemetry()
  await telemetry.loadTelemetryConsent()
  // The first sink is still being made when the consent is withdrawn.
  await telemetry.chooseConsent('crash', false)
  await settled()
  telemetry.reportRenderError('unheard')
  await telemetry.chooseConsent('crash', true)
  await settled()
  telemetry.reportRenderError('heard')
  expect(telemetry.log).toEqual(['crash stopped', 'crash heard'])
  expect(telemetry.made.map(({ native }) => native)).toEqual([true, false])
})

it('lets a choice made before the load win over the stored one', async () => {
  stored.items.set(CRASH, 'granted')
  stored.items.set(USAGE, 'granted')
  const telemetry = await freshTelemetry()
  const load = telemetry.loadTelemetryConsent()
  await telemetry.chooseConsent('crash', false)
  await load
  expect(telemetry.telemetryConsent.get()).toEqual({
    loaded: true,
    crash: 'denied',
    usage: 'granted',
  })
  expect(stored.items.get(CRASH)).toBe('denied')
})

it('tells of use only once it is granted and the session is settled', async () => {
  const telemetry = await freshTelemetry('web')
  telemetry.startTelemetry()
  telemetry.noteRoute('/budget')
  telemetry.resetTelemetry()
  await telemetry.loadTelemetryConsent()
  await telemetry.saveConsentChoice({ usage: true, crash: false })
  await settled()
  telemetry.track('space_created')
  expect(telemetry.log).toEqual(['id forgotten', 'crash stopped', 'reset'])

  telemetry.log.length = 0
  telemetry.settleTelemetrySession(false)
  telemetry.noteRoute('/budget/')
  telemetry.noteRoute('/more')
  telemetry.resetTelemetry()
  await telemetry.chooseConsent('usage', false)
  telemetry.track('space_created')
  expect(telemetry.log).toEqual([
    'consent_granted',
    'screen_viewed /budget',
    'screen_viewed /more',
    'reset',
    'stats stopped',
  ])
})
