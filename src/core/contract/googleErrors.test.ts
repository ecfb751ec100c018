/*
 * Checks that a ticket or an e-mailed address is taken from an answer only when status and code
 * belong together, and which addresses count as run by Google.
 */
import { expect, test } from 'vitest'
import {
  emailCodeSentFromBody,
  googleVouchesForEmail,
  linkTicketFromBody,
  signupTicketFromBody,
} from './googleErrors'

test('a ticket counts only in the refusal that hands it out', () => {
  const link = { code: 'google_link_required', linkTicket: 'ticket' }
  expect(linkTicketFromBody(409, link)).toBe('ticket')
  expect(linkTicketFromBody(401, link)).toBeNull()
  expect(linkTicketFromBody(409, { ...link, linkTicket: '' })).toBeNull()
  expect(signupTicketFromBody(409, link)).toBeNull()
  expect(
    signupTicketFromBody(404, { code: 'google_account_not_found', signupTicket: 'ticket' }),
  ).toBe('ticket')
  const sent = { code: 'google_email_code_sent', email: 'a@b.c' }
  expect(emailCodeSentFromBody(202, sent)).toBe('a@b.c')
  // The code stands outside the table of refusals, so its one status, 202, is compared by hand.
  expect(emailCodeSentFromBody(200, sent)).toBeNull()
})

test.each([
  ['a@gmail.com', null, true],
  ['a@GMail.com ', null, true],
  ['a@firm.example', 'firm.example', true],
  ['a@firm.example', null, false],
  ['a@firm.example', '', false],
  ['a@gmail.com@evil.example', null, false],
  ['@gmail.com', null, false],
  ['gmail.com', null, false],
])('Google vouches for %s of domain %j: %s', (email, hostedDomain, expected) => {
  expect(googleVouchesForEmail(email, hostedDomain)).toBe(expected)
})
