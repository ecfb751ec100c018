import { expect, test } from 'vitest'
import type { SessionView } from '@/core'
import { i18n } from '@/i18n'
import { sessionRow } from './sessionRow'

const NOW = new Date(2026, 4, 17, 12)
const t = i18n.t.bind(i18n)

const phone: SessionView = {
  id: '0b5f6a54-6f0c-4c1e-9d0c-0d5a4f1f2a10',
  platform: 'android',
  osFamily: 'android',
  osVersion: '15',
  browserFamily: null,
  appVersion: '2.1',
  deviceModel: 'Pixel',
  startedAt: null,
  lastActiveAt: NOW.toISOString(),
  current: false,
}
const rowOf = (changes: Partial<SessionView>) => sessionRow({ ...phone, ...changes }, NOW, 'en', t)

test.each<[Partial<SessionView>, string]>([
  [{}, 'Android 15 · Kavro 2.1'],
  [{ appVersion: null }, 'Android'],
  [{ platform: null }, 'Unknown device'],
  [{ platform: 'web', osFamily: 'macos', browserFamily: 'safari' }, 'Safari · macOS'],
  [{ platform: 'web', osFamily: null }, 'Browser · Unknown OS'],
])('a session with %j is called %s', (changes, device) => {
  expect(rowOf(changes).device).toBe(device)
})

test.each([
  [-60_000, 'Active now'],
  [299_999, 'Active now'],
  [300_000, 'Active about 5 minutes ago'],
  [3_599_999, 'Active about 59 minutes ago'],
  [3_600_000, 'Active about 1 hour ago'],
  [86_399_999, 'Active about 23 hours ago'],
  [86_400_000, 'Active May 16'],
  [365 * 86_400_000, 'Active May 17, 2025'],
])('%i ms after its last activity: %s', (age, active) => {
  const lastActiveAt = new Date(NOW.getTime() - age).toISOString()
  expect(rowOf({ lastActiveAt }).active).toBe(active)
})
