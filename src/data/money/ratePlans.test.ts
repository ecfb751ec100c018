import { describe, expect, it } from 'vitest'
import type { RateResolution } from '@/core'
import {
  approxByRate,
  crossDatePlan,
  type MainRateQuestion,
  mainRatePlan,
  noticeKey,
  noticeNeedsAnswer,
  type SavedRate,
  sameRate,
} from './ratePlans'

const auto = (rate: string): RateResolution => ({ kind: 'auto', rate, date: '2025-03-10' })

it('compares rates as numbers', () => {
  expect(sameRate('1.50', '1.5')).toBe(true)
  expect(sameRate('1,5', '1.5')).toBe(false)
})

it.each([
  [null, '1'],
  [0, '1'],
  [100, 'abc'],
  [Number.MAX_SAFE_INTEGER, '2'],
])('converts nothing for %s at %s', (amount, rate) => {
  expect(approxByRate(amount, 'USD', 'EUR', rate)).toBeNull()
})

describe('the main rate of a form', () => {
  const entry: MainRateQuestion = {
    from: 'EUR',
    to: 'RUB',
    day: '2025-03-12',
    auto: auto('99.1'),
    saved: null,
    keepRecord: false,
    untouched: false,
  }
  const saved: SavedRate = { from: 'EUR', to: 'RUB', day: '2025-03-09', rate: '98' }
  const cup: SavedRate = { ...saved, from: 'CUP' }
  const missing: RateResolution = { kind: 'missing' }

  it.each<[string, Partial<MainRateQuestion>, object]>([
    ['a new entry', {}, { kind: 'auto', rate: '99.1', notice: null, canKeep: false }],
    ['the main currency itself', { to: 'eur' }, { kind: 'identity' }],
    ['no main currency', { to: null }, { kind: 'none' }],
    ['a rate on its way', { auto: null }, { kind: 'pending' }],
    ['the record on its own day', { saved, day: saved.day }, { kind: 'record', rate: '98' }],
    [
      'the record on another day',
      { saved },
      { kind: 'auto', notice: { before: '98', after: '99.1' }, canKeep: true },
    ],
    ['the same with its rate kept', { saved, keepRecord: true }, { kind: 'record', rate: '98' }],
    [
      'an untouched record after the main currency changed',
      { saved, to: 'USD', day: saved.day, untouched: true },
      { kind: 'record', rate: '98' },
    ],
    [
      'a record never priced by quotes',
      { saved: cup, from: 'CUP', auto: missing },
      { kind: 'record' },
    ],
    [
      'a new entry without a rate',
      { from: 'CUP', auto: missing },
      { kind: 'missing', canKeep: false },
    ],
  ])('of %s', (_, change, plan) => {
    expect(mainRatePlan({ ...entry, ...change })).toMatchObject(plan)
  })

  it('waits for an answer only when the old rate can no longer be kept', () => {
    const movedDay = mainRatePlan({ ...entry, saved })
    expect(noticeNeedsAnswer(movedDay, 'EUR', 'RUB', null)).toBe(false)

    const newMain = mainRatePlan({ ...entry, saved, to: 'usd', auto: auto('1.08') })
    expect(noticeKey(newMain, 'eur', 'usd')).toBe('EUR>USD:98>1.08')
    expect(noticeNeedsAnswer(newMain, 'EUR', 'USD', null)).toBe(true)
    expect(noticeNeedsAnswer(newMain, 'EUR', 'USD', 'EUR>USD:98>1.08')).toBe(false)
  })
})

describe('a cross-currency record on a new day', () => {
  const question = {
    saved: {
      from: 'USD',
      to: 'EUR',
      opAmount: 10_000,
      debited: 9_200,
      rate: '0.92',
      day: '2025-03-09',
    },
    from: 'USD',
    to: 'EUR',
    day: '2025-03-12',
    opAmount: 10_000,
    autoAtSaved: auto('0.92'),
    autoNow: auto('0.93'),
    keep: false,
  }

  it('takes the rate of that day', () => {
    expect(crossDatePlan(question)).toMatchObject({
      kind: 'auto',
      debited: 9_300,
      notice: { before: '0.92', after: '0.93', debitedBefore: 9_200, debitedAfter: 9_300 },
    })
  })

  it.each([
    ['priced by hand', { autoAtSaved: auto('0.90') }, 'record'],
    ['kept by the user', { keep: true }, 'record'],
    ['in another account currency', { to: 'GBP' }, 'record'],
    ['with its own rate unknown', { autoAtSaved: null }, 'pending'],
  ])('does not when %s', (_, change, kind) => {
    expect(crossDatePlan({ ...question, ...change }).kind).toBe(kind)
  })
})
