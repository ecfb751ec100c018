import { readFileSync, renameSync, writeFileSync } from 'node:fs'

/*
 * What a device process gets in place of a phone: a store that outlives the process, time that runs
 * faster, and a clock that can be set. The app reads them only once it runs.
 */

const STORE = 'store.json'

/** Waits of the app are this much shorter than for users. */
const SPEED = Number(process.env.DEVICE_SPEED ?? 1)

function storedItems(): Map<string, string> {
  try {
    return new Map(Object.entries(JSON.parse(readFileSync(STORE, 'utf8'))))
  } catch {
    return new Map()
  }
}

const items = storedItems()

/** Tests end the app at any moment, which must not cost it the whole store. */
function save(): void {
  writeFileSync(`${STORE}.new`, JSON.stringify(Object.fromEntries(items)))
  renameSync(`${STORE}.new`, STORE)
}

const storage: Pick<Storage, 'length' | 'key' | 'getItem' | 'setItem' | 'removeItem'> = {
  get length() {
    return items.size
  },
  key: (at) => [...items.keys()][at] ?? null,
  getItem: (key) => items.get(key) ?? null,
  setItem(key, value) {
    items.set(key, value)
    save()
  },
  removeItem(key) {
    items.delete(key)
    save()
  },
}
Object.defineProperty(globalThis, 'localStorage', { value: storage })

for (const name of ['setTimeout', 'setInterval'] as const) {
  const start = globalThis[name]
  const startSooner = new Proxy(start, {
    apply: (_, self, [callback, ms, ...rest]) =>
      Reflect.apply(start, self, [callback, ms / SPEED, ...rest]),
  })
  Object.defineProperty(globalThis, name, { value: startSooner })
}
const { performance } = globalThis
const passed = performance.now.bind(performance)
performance.now = () => passed() * SPEED

let clockOffsetMs = Number(process.env.DEVICE_CLOCK ?? 0)
const RealDate = Date
const now = () => RealDate.now() + clockOffsetMs
globalThis.Date = new Proxy(RealDate, {
  construct: (_, given) => Reflect.construct(RealDate, given.length > 0 ? given : [now()]),
  get: (_, name) => (name === 'now' ? now : Reflect.get(RealDate, name)),
})

/** Sets the device's clock this far from the true time. */
export function setClock(offsetMs: number): void {
  clockOffsetMs = offsetMs
}
