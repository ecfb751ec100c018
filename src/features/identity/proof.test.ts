import { expect, test } from 'vitest'
import { passwordReady, reauthMethodOf, spaceNameConfirmed } from './proof'

test('only an account without a password proves with Google', () => {
  const account = (password: boolean, google: boolean) =>
    reauthMethodOf({ password, google, googleLinkedAt: null })
  expect([account(false, true), account(true, true), account(false, false)]).toEqual([
    'google',
    'password',
    'password',
  ])
  expect(reauthMethodOf(null)).toBe('password')
})

test('a password is taken as typed, a name without the spaces around it', () => {
  expect(['', ' '].map(passwordReady)).toEqual([false, true])
  expect(spaceNameConfirmed(' Home ', 'Home')).toBe(true)
  expect(spaceNameConfirmed('home', 'Home')).toBe(false)
  expect(spaceNameConfirmed(' ', ' ')).toBe(false)
})
