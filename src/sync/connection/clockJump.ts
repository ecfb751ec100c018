import { createListeners } from '@/platform/listeners'
import { clockSkewAlert, resetClockSkew } from '@/services'

/** From this difference on, the wall clock has been set and has not just drifted. */
const CLOCK_JUMP_THRESHOLD_MS = 60_000
const CLOCK_JUMP_POLL_MS = 5000

type Clock = () => number

const jumps = createListeners<[jumpMs: number]>()
let watching = false

/** Calls back with each jump in milliseconds; one into the past is negative. */
export const subscribeClockJump = jumps.add

/** Measures how far the wall clock has moved beyond the time that has really passed. */
export function createClockJumpDetector(
  wall: Clock,
  monotonic: Clock,
  thresholdMs = CLOCK_JUMP_THRESHOLD_MS,
) {
  let lastWall = wall()
  let lastMonotonic = monotonic()
  return {
    /** The jump since the last check, or null. */
    check(): number | null {
      const wallNow = wall()
      const monotonicNow = monotonic()
      const jump = wallNow - lastWall - (monotonicNow - lastMonotonic)
      lastWall = wallNow
      lastMonotonic = monotonicNow
      return Math.abs(jump) >= thresholdMs ? jump : null
    },
  }
}

/** Notices for the rest of the run when the user or the network sets the device's clock. */
export function startClockJumpWatch(): void {
  if (watching) return
  const { performance }: { performance?: Performance } = globalThis
  if (!performance) {
    console.warn('[clock-jump] performance.now недоступен, скачки часов не отслеживаются')
    return
  }
  watching = true
  const detector = createClockJumpDetector(Date.now, () => performance.now())
  setInterval(() => {
    const jump = detector.check()
    if (jump !== null) handleClockJump(jump)
  }, CLOCK_JUMP_POLL_MS)
}

/**
 * What was measured of the clock's error holds no longer, with one exception: a clock that is ahead
 * still is after a jump forward. Phones' monotonic clocks stand still in sleep, so each sleep looks
 * like such a jump, and what is written next would win over later changes.
 */
export function handleClockJump(jumpMs: number): void {
  if (jumpMs < 0 || !clockSkewAlert.get()?.ahead) {
    console.warn(`[clock-jump] скачок часов ${Math.round(jumpMs / 1000)} с, замер смещения сброшен`)
    resetClockSkew()
  }
  jumps.tell(jumpMs)
}
