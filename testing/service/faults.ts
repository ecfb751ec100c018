import { z } from 'zod'

const timing = {
  /** The path that meets the trouble. */
  path: z.string(),
  /** How many of its calls meet it. */
  times: z.number().int().positive().default(1),
}

/** What goes wrong with the next calls of one path. */
export const faultSchema = z.union([
  /** Answered with this status and body; no work is done. */
  z.strictObject({ ...timing, status: z.number().int(), body: z.unknown().optional() }),
  /** The work is done, but then the connection breaks ("lost") or nothing ever comes ("silent"). */
  z.strictObject({ ...timing, answer: z.enum(['lost', 'silent']) }),
  /** The work is done at once, but its answer takes this long. */
  z.strictObject({ ...timing, delayMs: z.number().positive() }),
])
type Fault = z.output<typeof faultSchema>

export type Faults = ReturnType<typeof createFaults>

/** The troubles that tests have ordered. */
export function createFaults() {
  let waiting: Fault[] = []
  return {
    /** Added to the time in the Date header of every answer. */
    dateShiftMs: 0,

    order(fault: Fault): void {
      waiting.push({ ...fault })
    },

    /** The trouble that the next call of this path meets. */
    take(path: string): Fault | undefined {
      const fault = waiting.find((each) => each.path === path)
      if (fault) fault.times -= 1
      waiting = waiting.filter(({ times }) => times > 0)
      return fault
    },

    /** How many troubles no call has met yet. */
    left: (): number => waiting.length,

    clear(): void {
      waiting = []
    },
  }
}
