import { afterEach, expect, test, vi } from 'vitest'
import { createMemoryKv, type Kv } from '@/platform/localKv'
import { createThemePreference, resolveColorScheme } from './themePreference'

const KEY = 'kavro.theme-preference'

afterEach(() => vi.restoreAllMocks())

test.each([
  ['dark', 'dark'],
  ['Dark', 'system'],
  ['', 'system'],
])('a stored "%s" gives %s', async (stored, expected) => {
  const kv = createMemoryKv()
  await kv.set(KEY, stored)
  const theme = createThemePreference(kv)
  await theme.load()
  expect(theme.preference.get()).toBe(expected)
})

test('a choice made while the store is still reading wins over what it held', async () => {
  let answer = (_stored: string) => {}
  const slow: Kv = {
    ...createMemoryKv(),
    get: () =>
      new Promise((resolve) => {
        answer = resolve
      }),
  }
  const theme = createThemePreference(slow)
  const loading = theme.load()
  await theme.choose('dark')
  answer('light')
  await loading
  expect(theme.preference.get()).toBe('dark')
})

test('a store that fails costs neither the choice nor the start', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const broken: Kv = {
    get: () => Promise.reject(new Error('locked')),
    set: () => Promise.reject(new Error('full')),
    remove: () => Promise.resolve(),
  }
  const theme = createThemePreference(broken)
  await theme.load()
  await theme.choose('light')
  expect(theme.preference.get()).toBe('light')
  expect(warn.mock.calls.flat()).toEqual([
    '[theme] чтение выбора темы не удалось: locked',
    '[theme] запись выбора темы не удалась: full',
  ])
})

test('only "system" follows the system, and no system scheme is light', () => {
  expect(resolveColorScheme('system', 'dark')).toBe('dark')
  expect(resolveColorScheme('system', 'unspecified')).toBe('light')
  expect(resolveColorScheme('light', 'dark')).toBe('light')
})
