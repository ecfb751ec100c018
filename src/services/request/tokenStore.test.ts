import { beforeEach, expect, it } from 'vitest'
import { secureStore } from '@/platform/secureStore'
import { createSecureTokenStore, parseUser, TOKEN_STORE_KEYS } from './tokenStore'

const ANNA = { userId: 'anna', email: 'a@kavro.test', accessToken: 'a1', refreshToken: 'r1' }
const store = createSecureTokenStore()

beforeEach(() => store.clear())

it('gives back what it stored, and nothing when a piece is missing', async () => {
  await store.write(ANNA)
  expect(await store.read()).toEqual(ANNA)
  expect(await secureStore.get(TOKEN_STORE_KEYS.user)).toBe(
    '{"userId":"anna","email":"a@kavro.test"}',
  )
  for (const key of Object.values(TOKEN_STORE_KEYS)) {
    await store.write(ANNA)
    await secureStore.remove(key)
    expect(await store.read()).toBeNull()
  }
})

it('refuses a session without refresh token and keeps the stored one', async () => {
  await store.write(ANNA)
  const { refreshToken: _, ...cookieSession } = ANNA
  await expect(store.write({ ...cookieSession, userId: 'boris' })).rejects.toThrow(
    'without refresh',
  )
  expect(await store.read()).toEqual(ANNA)
})

it.each([
  ['{"userId":"anna","email":"a@kavro.test","more":1}', { userId: 'anna', email: 'a@kavro.test' }],
  ['{"userId":"anna","email":""}', null],
  ['{"userId":7,"email":"a@kavro.test"}', null],
  ['null', null],
  ['{"userId', null],
  [null, null],
])('reads the user text %s', (text, user) => {
  expect(parseUser(text)).toEqual(user)
})
