import { afterEach, expect, test, vi } from 'vitest'
import {
  forgetUnknownGoogle,
  noteUnknownGoogle,
  signupTicket,
  unknownGoogle,
} from './unknownGoogle'

afterEach(() => {
  vi.useRealTimers()
})

test('a ticket is offered while the service still takes it; then the user is only told', () => {
  vi.useFakeTimers()
  expect(unknownGoogle()).toBeNull()
  const ticket = signupTicket('from the service')
  noteUnknownGoogle(ticket)
  vi.advanceTimersByTime(569_999)
  expect(unknownGoogle()).toEqual({ ticket })
  vi.advanceTimersByTime(1)
  expect(unknownGoogle()).toEqual({ ticket: null })
  forgetUnknownGoogle()
  expect(unknownGoogle()).toBeNull()
})
