import { describe, expect, it } from 'vitest'
import {
  dailyPace,
  daysLeftInPeriod,
  discretionaryPool,
  freeToSpend,
  limitUsage,
  periodSpent,
  reserveBreakdown,
} from './budget'
import { canISpend } from './canISpend'
import { categoryEnvelope, categoryEnvelopes } from './envelopes'
import { allocation, chainOf, dayOf, expense, month } from './testRows'

const DELETED = new Date('2025-03-01T00:00:00Z')

describe('what counts as spent', () => {
  it('takes live expenses in the period and its currency only', () => {
    const chain = chainOf(
      [month('2025-02'), month('2025-03')],
      [allocation('2025-03', 1_000)],
      [
        expense('2025-03-01', 1),
        expense('2025-03-31', 2),
        expense('2025-03-15', 4, { categoryId: null }),
        expense('2025-02-28', 8),
        expense('2025-04-01', 16),
        expense('2025-03-15', 32, { type: 'income' }),
        expense('2025-03-15', 64, { type: 'transfer' }),
        expense('2025-03-15', 128, { mainCurrency: 'USD' }),
        expense('2025-03-15', 256, { deletedAt: DELETED }),
      ],
    )
    expect(periodSpent(chain, dayOf)).toBe(7)
    expect(categoryEnvelope('food', chain, dayOf)).toEqual({
      planned: 1_000,
      spent: 3,
      remaining: 997,
    })
  })

  it('adds up the same months anew by other days', () => {
    const chain = chainOf([month('2025-03')], [], [expense('2025-03-31', 5)])
    expect(categoryEnvelope('food', chain, dayOf).spent).toBe(5)
    expect(categoryEnvelope('food', chain, () => '2025-04-01').spent).toBe(0)
  })
})

describe('envelopes', () => {
  const periods = [month('2025-01'), month('2025-02'), month('2025-03')]

  it.each([
    {
      name: 'unspent money adds up over consecutive periods',
      allocations: [
        allocation('2025-01', 100, { carryOver: false }),
        allocation('2025-02', 100),
        allocation('2025-03', 100),
      ],
      spent: [30, 20, 0],
      expected: 250,
    },
    {
      name: 'the receiving allocation decides whether money is carried',
      allocations: [
        allocation('2025-01', 100),
        allocation('2025-02', 100),
        allocation('2025-03', 100, { carryOver: false }),
      ],
      spent: [30, 0, 0],
      expected: 100,
    },
    {
      name: 'a debt is never carried',
      allocations: [allocation('2025-02', 100), allocation('2025-03', 100)],
      spent: [0, 150, 0],
      expected: 100,
    },
    {
      name: 'a period without the category resets the carry',
      allocations: [allocation('2025-01', 100), allocation('2025-03', 100)],
      spent: [0, 0, 0],
      expected: 100,
    },
    {
      name: 'a discretionary period resets the carry',
      allocations: [
        allocation('2025-01', 100),
        allocation('2025-02', null),
        allocation('2025-03', 100),
      ],
      spent: [0, 0, 0],
      expected: 100,
    },
    {
      name: 'a deleted allocation gives way to the live one',
      allocations: [allocation('2025-03', 500, { deletedAt: DELETED }), allocation('2025-03', 100)],
      spent: [0, 0, 0],
      expected: 100,
    },
  ])('$name', ({ allocations, spent, expected }) => {
    const rows = spent.map((amount, index) => expense(`2025-0${index + 1}-10`, amount))
    const chain = chainOf(periods, allocations, rows)
    expect(categoryEnvelope('food', chain, dayOf).planned).toBe(expected)
    expect(categoryEnvelopes(chain, dayOf)('food').planned).toBe(expected)
  })

  it.each([
    { name: 'a missing month', before: month('2025-01') },
    { name: 'a change of currency', before: month('2025-02', { currency: 'USD' }) },
  ])('carries nothing over $name', ({ before }) => {
    const chain = chainOf(
      [before, month('2025-03')],
      [allocation(before.id, 100), allocation('2025-03', 100)],
      [],
    )
    expect(categoryEnvelope('food', chain, dayOf).planned).toBe(100)
  })

  it('is empty for an empty chain', () => {
    expect(categoryEnvelope('food', [], dayOf)).toEqual({
      planned: null,
      spent: 0,
      remaining: null,
    })
  })
})

describe('reserve and free money', () => {
  const owed = (day: string, amountMain: number, categoryId: string | null = 'rent') => ({
    day,
    amountMain,
    categoryId,
  })
  const rent = allocation('2025-03', 100, { categoryId: 'rent', kind: 'fixed' })
  const chain = chainOf(
    [month('2025-03', { totalLimit: 1_000 })],
    [rent, allocation('2025-03', 300)],
    [expense('2025-03-02', 200)],
  )

  it.each([
    { owed: [], planned: 0, fixedBeyondPlanned: 100 },
    { owed: [owed('2025-03-20', 60)], planned: 60, fixedBeyondPlanned: 40 },
    { owed: [owed('2025-03-20', 150)], planned: 150, fixedBeyondPlanned: 0 },
    { owed: [owed('2025-02-01', 60, null)], planned: 60, fixedBeyondPlanned: 100 },
    { owed: [owed('2025-04-01', 60), owed('2025-03-31', 0)], planned: 0, fixedBeyondPlanned: 100 },
  ])('holds back $planned and $fixedBeyondPlanned', ({ owed, planned, fixedBeyondPlanned }) => {
    const total = planned + fixedBeyondPlanned
    expect(reserveBreakdown(chain, dayOf, owed)).toEqual({ total, planned, fixedBeyondPlanned })
    expect(freeToSpend(chain, dayOf, owed)).toBe(800 - total)
  })

  it('counts a used up fixed envelope as nothing', () => {
    const overspent = chainOf(
      [month('2025-03')],
      [rent],
      [expense('2025-03-02', 150, { categoryId: 'rent' })],
    )
    expect(reserveBreakdown(overspent, dayOf).total).toBe(0)
  })

  it('spreads free money over the days left, rounding down', () => {
    const short = chainOf([month('2025-03', { totalLimit: 0 })], [], [expense('2025-03-01', 10)])
    expect(dailyPace(short, '2025-03-29', dayOf)).toBe(-4)
    expect(dailyPace(short, '2025-03-31', dayOf)).toBe(-10)
    expect(dailyPace(short, '2025-04-02', dayOf)).toBe(-10)
    expect(daysLeftInPeriod('2025-04-02', month('2025-03'))).toBe(-1)
  })

  it('leaves beside all planned allocations what the limit still holds', () => {
    const [snapshot] = chain
    expect(snapshot && discretionaryPool(snapshot)).toBe(600)
  })

  it.each([
    [0, 0, 0],
    [5, 0, 1],
    [150, 100, 1.5],
  ])('uses %i of a limit of %i as %d', (spent, limit, usage) => {
    expect(limitUsage(spent, limit)).toBe(usage)
  })
})

describe('canISpend', () => {
  const limited = month('2025-03', { totalLimit: 500 })
  const unlimited = month('2025-03')
  const food = [allocation('2025-03', 40)]

  it.each([
    { period: limited, allocations: [], amount: 500, verdict: 'YES', free: 0, category: null },
    { period: limited, allocations: [], amount: 501, verdict: 'NO', free: -1, category: null },
    { period: limited, allocations: food, amount: 40, verdict: 'YES', free: 460, category: 0 },
    {
      period: limited,
      allocations: food,
      amount: 50,
      verdict: 'YES_BUT',
      free: 450,
      category: -10,
    },
    { period: limited, allocations: food, amount: 600, verdict: 'NO', free: -100, category: -560 },
    {
      period: unlimited,
      allocations: food,
      amount: 50,
      verdict: 'YES_BUT',
      free: null,
      category: -10,
    },
  ])('answers $verdict for $amount', ({ period, allocations, amount, verdict, free, category }) => {
    const chain = chainOf([period], allocations, [])
    expect(canISpend(amount, 'food', chain, '2025-03-31', dayOf)).toMatchObject({
      status: 'answered',
      verdict,
      currency: 'EUR',
      freeAfter: free,
      categoryAfter: category,
      daysLeft: 1,
      dailyPaceAfter: free,
    })
  })

  it('has no grounds without a limit and an envelope', () => {
    const chain = chainOf([unlimited], food, [])
    expect(canISpend(10, '', chain, '2025-03-31', dayOf)).toEqual({ status: 'no-grounds' })
  })

  it('refuses an empty chain', () => {
    expect(() => canISpend(10, 'food', [], '2025-03-31', dayOf)).toThrow(
      'safe-to-spend: empty period chain',
    )
  })
})
