import { expect, test } from 'vitest'
import { i18n } from '@/i18n'
import { resendLabel } from './resend'

test('the wait for a new code never outlasts what the button says', async () => {
  await i18n.changeLanguage('en')
  expect([0, 60, 61, 3600, 3601].map((wait) => resendLabel(wait, i18n.t))).toEqual([
    'Send the code again',
    'Send again in 60 s',
    'Send again in 2 min',
    'Send again in 60 min',
    'Send again in 2 h',
  ])
})
