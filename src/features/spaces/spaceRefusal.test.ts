import { expect, it } from 'vitest'
import { ApiError } from '@/services'
import { spaceRefusalKey } from './spaceRefusal'

const refusal = (status: number, ...messages: string[]) =>
  new ApiError('validation', status, messages)

it.each([
  [refusal(0), 'network'],
  [refusal(403), 'owner-only'],
  [refusal(404, 'invite not found'), 'invalid-code'],
  [refusal(404, 'space not found'), 'not-found'],
  [refusal(409, 'something new', 'space is full'), 'full'],
  [refusal(409, 'toString'), 'unknown'],
  [refusal(500), 'unknown'],
  [new Error('space is full'), 'unknown'],
])('%s reads "%s"', (error, word) => {
  expect(spaceRefusalKey(error)).toBe(`space.refusal.${word}`)
})
