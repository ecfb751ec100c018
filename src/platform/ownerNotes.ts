import { createPlatformKv } from './kv'
import type { Kv } from './localKv'
import { createPromiseChain } from './promiseChain'

/*
 * What the device notes for the owner of its data. It names people and shared budgets, and goes with
 * the data. A phone can't list what it stores, so the keys are listed here.
 */

const LIST = 'kavro.owner-notes'

const kv = createPlatformKv()
const inTurn = createPromiseChain()
let listed: ReadonlySet<string> | null = null

export const ownerNotes: Kv = {
  async get(key) {
    const value = await kv.get(key)
    // Older versions have listed nothing. A device that can't store the list can still be read.
    if (value !== null) await list(key).catch(() => {})
    return value
  },
  async set(key, value) {
    await list(key)
    await kv.set(key, value)
  },
  remove: (key) => kv.remove(key),
}

/** The data is gone or about to go. */
export const forgetOwnerNotes = (): Promise<void> =>
  inTurn(async () => {
    for (const key of await readList()) await kv.remove(key)
    await kv.remove(LIST)
    listed = null
  })

const list = (key: string): Promise<void> =>
  inTurn(async () => {
    const known = await readList()
    if (known.has(key)) return
    const all = new Set([...known, key])
    await kv.set(LIST, [...all].join(' '))
    listed = all
  })

async function readList(): Promise<ReadonlySet<string>> {
  listed ??= new Set((await kv.get(LIST))?.split(' '))
  return listed
}
