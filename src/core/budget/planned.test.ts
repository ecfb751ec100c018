import { describe, expect, it } from 'vitest'
import { buildMonthlyChain, currentSnapshot } from './periodChain'
import { type PlannedInput, plannedObligations } from './planned'
import type { RecurringTemplateRow } from './rows'
import { allocation, month, template } from './testRows'

function planned(templates: RecurringTemplateRow[], fields: Partial<PlannedInput> = {}) {
  return plannedObligations({
    templates,
    todayISO: '2025-03-12',
    periodEnd: '2025-03-31',
    periodCurrency: 'eur',
    rateOf: (from) => (from === 'USD' ? '0.5' : null),
    contributionCategoryId: 'shared',
    liveTargets: new Map([
      ['pot', { spaceName: 'Home', joinedAt: new Date('2025-03-15T12:00:00Z'), joinedDay: null }],
    ]),
    live: {
      accountIds: new Set(['card']),
      categoryIds: new Set(['food']),
      membersBySpace: new Map([['space', new Set(['me'])]]),
    },
    reminderPendingSince: '2025-01-01',
    ...fields,
  })
}

describe('plannedObligations', () => {
  it('plans each occurrence from the next due day to the end of the period', () => {
    const { obligations, items, withoutRate } = planned([template()])
    expect(obligations.map(({ day, amountMain }) => [day, amountMain])).toEqual(
      ['03', '10', '17', '24', '31'].map((day) => [`2025-03-${day}`, 1_000]),
    )
    expect(items).toMatchObject([{ amountMain: 5_000, count: 5, pending: 2, spaceName: null }])
    expect(withoutRate).toBe(0)
  })

  it('has nothing pending for a template that posts itself', () => {
    expect(planned([template({ autoPost: true })]).items).toMatchObject([{ count: 5, pending: 0 }])
  })

  it('books contributions under their own category, not before the owner joined', () => {
    const contribution = template({ type: 'contribution', targetAccountId: 'pot' })
    const { obligations, items } = planned([contribution])
    expect(obligations.map(({ day, categoryId }) => [day, categoryId])).toEqual([
      ['2025-03-17', 'shared'],
      ['2025-03-24', 'shared'],
      ['2025-03-31', 'shared'],
    ])
    expect(items).toMatchObject([{ spaceName: 'Home' }])
  })

  it.each<[string, Partial<RecurringTemplateRow>, number]>([
    ['an income', { type: 'income' }, 0],
    ['a rule that does not parse', { rrule: 'FREQ=HOURLY', currency: 'GBP' }, 0],
    ['an account that is gone', { accountId: 'old' }, 0],
    ['a category that is gone', { categoryId: 'old' }, 0],
    ['an author who left the space', { spaceId: 'space', userId: 'partner' }, 0],
    ['a contribution to a space that is gone', { type: 'contribution', targetAccountId: 'old' }, 0],
    ['a currency without a rate', { currency: 'GBP' }, 1],
    ['a currency without a rate, due later', { currency: 'GBP', nextDate: '2025-04-07' }, 0],
    ['an amount beyond all bounds', { currency: 'USD', amount: 2 ** 60 }, 1],
  ])('leaves out %s', (_, fields, withoutRate) => {
    expect(planned([template(fields)])).toEqual({ obligations: [], items: [], withoutRate })
  })

  it('converts into the currency of the period', () => {
    const { items } = planned([template({ currency: 'usd', categoryId: null })])
    expect(items).toMatchObject([{ amountMain: 2_500 }])
  })
})

describe('buildMonthlyChain', () => {
  const deletedAt = new Date('2025-03-01T00:00:00Z')
  const periods = [
    month('2025-04'),
    month('2025-03'),
    month('2025-01'),
    month('2025-02', { deletedAt }),
    month('2025-02', { periodType: 'custom' }),
  ]

  it('lines up the monthly periods with their live allocations', () => {
    const allocations = [allocation('2025-03', 1), allocation('2025-03', 2, { deletedAt })]
    const chain = buildMonthlyChain(periods, allocations, [], '2025-03-12')
    expect(chain.map(({ period, allocations }) => [period.id, allocations.length])).toEqual([
      ['2025-01', 0],
      ['2025-03', 1],
    ])
    expect(currentSnapshot(chain, '2025-03-12')).toBe(chain[1])
  })

  it('has no current period in a month without one', () => {
    const chain = buildMonthlyChain(periods, [], [], '2025-02-12')
    expect(chain).toHaveLength(1)
    expect(currentSnapshot(chain, '2025-02-12')).toBeUndefined()
  })
})
