import { expect, test } from 'vitest'
import type { Translate } from '@/i18n'
import { signOutQuestion } from './signOutQuestion'

const keys: Translate = (key) => key

test.each([
  ['a phone keeps its data, unsent entries too', false, 3, 'auth.signOutConfirmBody'],
  ['a browser erases its data', true, 0, 'auth.signOutConfirmBodyWeb'],
  ['and names what nobody else has', true, 3, 'auth.unsent.body'],
])('%s', (_, erasesData, unsent, body) => {
  expect(signOutQuestion(keys, { erasesData, unsent, hasGoogle: false }).body).toBe(body)
})
