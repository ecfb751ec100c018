import { describe, expect, test } from 'vitest'
import { i18n } from '@/i18n'
import { allocation, budgetOf, spend } from '../../../testing/data/marchBudget'
import { hideAccountsOnHome, homeHeroState } from './heroState'
import { setupSteps } from './setupSteps'

const settled = { accounts: 2, expenses: 3 }
const withLimit = (spent: number) =>
  budgetOf([spend(spent)], { allocations: [allocation('fixed', 400)] })
const noLimit = budgetOf([], { totalLimit: null })

describe('the hero', () => {
  test.each([
    { spent: 600, state: { kind: 'pace', free: 0, reserved: 400, periodEnd: '2026-03-31' } },
    { spent: 601, state: { kind: 'over', reason: 'reserve', amount: 400, currency: 'EUR' } },
    { spent: 1100, state: { kind: 'over', reason: 'limit', amount: 100 } },
  ])('with $spent of 1000 spent and 400 set aside', ({ spent, state }) => {
    expect(homeHeroState(withLimit(spent), settled)).toMatchObject(state)
  })

  test('names what is missing, and says nothing of a budget that it does not know', () => {
    const missing = (accounts: number) => homeHeroState(noLimit, { accounts, expenses: 0 })
    expect(missing(0)).toMatchObject({ kind: 'empty', missing: 'account-and-limit' })
    expect(missing(1)).toMatchObject({ kind: 'empty', missing: 'limit' })
    expect(homeHeroState(null, settled)).toEqual({ kind: 'unknown' })
    expect(hideAccountsOnHome(missing(0), 0)).toBe(true)
    expect(hideAccountsOnHome(missing(0), 1)).toBe(false)
  })
})

describe('the first steps', () => {
  const shown = (account: boolean, limit: boolean, firstExpense: boolean) =>
    setupSteps({ currency: 'EUR', account, limit, firstExpense }, i18n.t).map(
      ({ key, done, current }) => `${key}${done ? ' done' : ''}${current ? ' next' : ''}`,
    )

  test('lead on from the first that is open', () => {
    expect(shown(false, false, false)).toEqual([
      'currency done',
      'account next',
      'limit',
      'first-expense',
    ])
  })

  test('ask for a limit again when a new month begins', () => {
    expect(shown(true, false, true)).toEqual([
      'currency done',
      'account done',
      'limit next',
      'first-expense done',
    ])
  })
})
