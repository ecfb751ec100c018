import { expect, test } from 'vitest'
import { createClockJumpDetector } from './clockJump'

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
