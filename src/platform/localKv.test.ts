import { expect, it } from 'vitest'
import { createWebLocalKv } from './localKv'

/** Browser storage that can be taken away or made to refuse writes. */
function fakeStorage() {
  const items = new Map<string, string>()
  const storage = {
    full: false,
    length: 0,
    clear: () => items.clear(),
    key: () => null,
    getItem: (key: string) => items.get(key) ?? null,
    removeItem: (key: string) => void items.delete(key),
    setItem(key: string, value: string) {
      if (storage.full) throw new Error('QuotaExceededError')
      items.set(key, value)
    },
  }
  return storage
}

it('keeps values in memory while the browser has no storage, and prefers the storage', async () => {
  const storage = fakeStorage()
  let available = false
  const kv = createWebLocalKv(() => (available ? storage : null))

  await kv.set('kavro.a', 'memory')
  expect(await kv.get('kavro.a')).toBe('memory')
  available = true
  expect(await kv.get('kavro.a')).toBeNull()

  await kv.set('kavro.a', 'stored')
  expect(storage.getItem('kavro.a')).toBe('stored')
  await kv.remove('kavro.a')
  available = false
  expect(await kv.get('kavro.a')).toBeNull()
})

it('never fails when the browser refuses', async () => {
  const storage = fakeStorage()
  storage.full = true
  await createWebLocalKv(() => storage).set('kavro.a', 'lost')
  const blocked = createWebLocalKv(() => {
    throw new Error('SecurityError')
  })
  await blocked.set('kavro.a', 'kept')
  expect(await blocked.get('kavro.a')).toBe('kept')
  await blocked.remove('kavro.a')
  expect(await blocked.get('kavro.a')).toBeNull()
})
