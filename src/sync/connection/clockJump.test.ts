import { expect, test, vi } from 'vitest'
import { serviceNowMs } from '@/services'
import { noteServerDate } from '@/services/request/clockSkew'
import { createClockJumpDetector, handleClockJump } from './clockJump'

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

test('a clock that is hours ahead is still corrected after a sleep, until it is set back', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const service = Date.parse('2026-05-01T12:00:00Z')
  const ahead = 3 * 3_600_000
  noteServerDate('Fri, 01 May 2026 12:00:00 GMT', service + ahead, service + ahead)
  handleClockJump(8 * 3_600_000)
  expect(serviceNowMs(service + ahead)).toBe(service)
  handleClockJump(-ahead)
  expect(serviceNowMs(service)).toBe(service)
})
