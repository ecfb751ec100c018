import { afterEach, expect, it, vi } from 'vitest'
import { rereadTimeZone } from './timeZone'

const DAY_MS = 86_400_000

afterEach(() => {
  vi.restoreAllMocks()
})

/** Reads offsets like the phones' engine: it keeps those of the 32 spans it was last asked about. */
function keepingEngine(zone: { offset: number }) {
  const kept = new Map<number, number>()
  vi.spyOn(Date.prototype, 'getTimezoneOffset').mockImplementation(function (this: Date) {
    const span = Math.floor(this.getTime() / (19 * DAY_MS))
    const offset = kept.get(span) ?? zone.offset
    kept.delete(span)
    kept.set(span, offset)
    const [oldest] = kept.keys()
    if (kept.size > 32 && oldest !== undefined) kept.delete(oldest)
    return offset
  })
}

it('lets go of the offsets from before each flight', () => {
  const zone = { offset: -60 }
  keepingEngine(zone)
  const now = () => new Date().getTimezoneOffset()
  expect(now()).toBe(-60)
  for (const offset of [240, -540]) {
    zone.offset = offset
    rereadTimeZone()
    expect(now()).toBe(offset)
  }
})
