import { expect, test } from 'vitest'
import { defaultDatePrefs, i18n } from '@/i18n'
import { recurringRecord } from '../../../testing/data/records'
import { nextRunText, recurringState, recurringTexts } from './rowText'

const contribution = { type: 'contribution' } as const

test.for([
  [{ note: 'Rent' }, { category: 'Housing' }, ['Rent', 'Monthly']],
  [{ note: '' }, { category: 'Housing' }, ['Housing', 'Monthly']],
  [{}, {}, ['Monthly', '']],
  [contribution, { space: 'Home' }, ['Contribution to “Home”', 'Monthly']],
  [contribution, { space: null }, ['Contribution to a shared budget', 'Monthly']],
] as const)('%o with the names %o', ([template, names, [title, frequency]]) => {
  const texts = recurringTexts(recurringRecord(template), names, i18n.t)
  expect(texts).toEqual({ title, frequency })
})

test('what keeps a template from posting goes before how it posts', () => {
  const blocked = new Map([['stuck', 'no-rate' as const]])
  const state = (id: string, autoPost = true) =>
    recurringState(recurringRecord({ id, autoPost }), blocked).text
  expect(state('stuck')).toBe('recurring.blocked.no-rate')
  expect(state('rent')).toBe('recurring.auto')
  expect(state('rent', false)).toBe('recurring.reminder')
})

test('the next run names its year only when that is another one', () => {
  const today = new Date(2026, 11, 20)
  expect(nextRunText('2026-12-20', today, defaultDatePrefs('en'))).toBe('December 20')
  expect(nextRunText('2027-01-05', today, defaultDatePrefs('ru'))).toBe('5 января 2027')
})
