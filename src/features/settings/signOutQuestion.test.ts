import { expect, test } from 'vitest'
import { i18n } from '@/i18n'
import { signOutQuestion } from './signOutQuestion'

test.each([
  ['a phone keeps its data, unsent entries too', false, 3, /^Your data stays on this device/],
  ['a browser erases its data', true, 0, /^Your data will be erased/],
  ['and names what nobody else has', true, 3, /^3 entries haven't reached the server/],
])('%s', (_, erasesData, unsent, body) => {
  expect(signOutQuestion(i18n.t, { erasesData, unsent, hasGoogle: false }).body).toMatch(body)
})
