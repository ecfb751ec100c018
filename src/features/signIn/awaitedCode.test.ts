import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { forgetCodeStep, keepCodeStep, keptCodeStep } from './awaitedCode'
import { codeStep, FORM } from './steps'

beforeEach(() => {
  vi.useFakeTimers()
  keepCodeStep('register', codeStep('ann@kavro.test', 'form'))
})
afterEach(() => {
  vi.useRealTimers()
  forgetCodeStep()
})

test('a form waits for its own code, for an hour', () => {
  expect(keptCodeStep('login')).toBeNull()
  vi.advanceTimersByTime(3_599_999)
  expect(keptCodeStep('register')).toMatchObject({ email: 'ann@kavro.test' })
  vi.advanceTimersByTime(1)
  expect(keptCodeStep('register')).toBeNull()
})

test('another form in front ends the wait', () => {
  keepCodeStep('login', FORM)
  expect(keptCodeStep('register')).toBeNull()
})
