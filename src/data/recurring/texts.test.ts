import { expect, test } from 'vitest'
import { defaultDatePrefs } from '@/i18n'
import { nextRunText, recurringRowText } from './texts'

test.each([
  [
    { note: 'Rent', category: 'Housing', frequency: 'Monthly', account: 'Card' },
    'Rent',
    'Monthly · Card',
  ],
  [{ note: '', category: 'Housing', frequency: 'Monthly', account: null }, 'Housing', 'Monthly'],
  [{ note: null, category: undefined, frequency: 'Monthly', account: 'Card' }, 'Monthly', 'Card'],
])('a row names itself by the best text it has: %o', (texts, title, details) => {
  expect(recurringRowText(texts)).toEqual({ title, details })
})

test('the next run names its year only when that is another one', () => {
  const now = new Date(2026, 11, 20)
  expect(nextRunText('2026-12-20', now, defaultDatePrefs('en'))).toBe('December 20')
  expect(nextRunText('2027-01-05', now, defaultDatePrefs('ru'))).toBe('5 января 2027')
})
