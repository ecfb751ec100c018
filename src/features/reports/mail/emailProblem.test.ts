import { expect, test } from 'vitest'
import { i18n } from '@/i18n'
import { type EmailProblem, emailProblemText } from './emailProblem'

const limited = (retryAfterSec: number | null): EmailProblem => ({
  status: 'limited',
  retryAfterSec,
})

test.each<[EmailProblem, string]>([
  [limited(7200), 'in 2 h.'],
  [limited(3600), 'in 60 min.'],
  [limited(90), 'in 2 min.'],
  [limited(0), 'in 1 min.'],
  [limited(null), 'in 1 min.'],
  [{ status: 'invalid', attemptsLeft: 3 }, 'Attempts left: 3.'],
  [{ status: 'invalid', attemptsLeft: null }, 'Check the digits in the email.'],
])('words %o', (problem, end) => {
  expect(emailProblemText(problem, i18n.t).endsWith(end)).toBe(true)
})
