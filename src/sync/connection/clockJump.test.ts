import { expect, test, vi } from 'vitest'
import { createClockJumpDetector, createRollbackReconnect } from './clockJump'

test('a jump is what the wall clock moved beyond the time that passed', () => {
  let wall = 0
  let passed = 0
  const detector = createClockJumpDetector(
    () => wall,
    () => passed,
  )
  const after = (wallMs: number, realMs: number) => {
    wall += wallMs
    passed += realMs
    return detector.check()
  }
  expect(after(5000, 5000)).toBeNull()
  expect(after(64_000, 5000)).toBeNull()
  expect(after(65_000, 5000)).toBe(60_000)
  expect(after(-85_000, 5000)).toBe(-90_000)
  expect(after(5000, 5000)).toBeNull()
})

test('only a clock set back restarts the stream, one restart at a time', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  let isConnected = false
  let finish = () => {}
  const stop = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)))
  const start = vi.fn(async () => {})
  const onJump = createRollbackReconnect({ isConnected: () => isConnected, stop, start })

  onJump(-90_000)
  isConnected = true
  onJump(90_000)
  expect(stop).not.toHaveBeenCalled()
  onJump(-90_000)
  onJump(-90_000)
  finish()
  await vi.waitFor(() => expect(start).toHaveBeenCalledOnce())
  expect(stop).toHaveBeenCalledOnce()
})
