import { expect, test } from 'vitest'
import { i18n } from '@/i18n'
import { credentialFaults, submitLabel } from './credentials'

const EMAIL = 'ann@kavro.test'

test.each([
  ['', '', { email: 'auth.errors.emailRequired', password: 'auth.errors.passwordRequired' }],
  ['ann', '1234567', { email: 'auth.errors.validation', password: 'auth.errors.passwordShort' }],
  [EMAIL, 'x'.repeat(201), { email: 'auth.errors.validation' }],
  [' Ann@Kavro.test ', '        ', {}],
])('%j and %j: %j', (email, password, faults) => {
  expect(credentialFaults({ email, password })).toEqual(faults)
})

test('the wait to register never outlasts what the button says', async () => {
  await i18n.changeLanguage('en')
  const label = (wait: number) => submitLabel('register', false, wait, i18n.t)
  expect([0, 60, 61, 3600].map(label)).toEqual([
    'Create account',
    'Create account in 60 s',
    'Create account in 2 min',
    'Create account in 60 min',
  ])
  expect(submitLabel('login', false, 60, i18n.t)).toBe('Sign in')
})
