import { describe, expect, it } from 'vitest'
import {
  agreementPeriodStart,
  agreementPeriodStartsAround,
  agreementRetireNextDate,
  contributionAgreementOccurrenceIdParts,
  contributionAgreementState,
  contributionAgreementTemplateIdParts,
  isRetireInvalidBody,
  legacyDueThisPeriod,
  nextAgreementPeriodStart,
} from './agreement'

const USER = 'AAAAAAAA-0000-0000-0000-000000000001'
const SPACE = 'bbbbbbbb-0000-0000-0000-000000000002'

describe('agreement months', () => {
  it('start on the first day', () => {
    expect(agreementPeriodStart('2024-02-29')).toBe('2024-02-01')
    expect(nextAgreementPeriodStart('2025-12-05')).toBe('2026-01-01')
    expect(legacyDueThisPeriod('2025-03-01', '2025-03-31')).toBe(true)
    expect(legacyDueThisPeriod('2025-03-31', '2025-04-01')).toBe(false)
    expect(() => agreementPeriodStart('2025-02-29')).toThrow(
      'contribution agreement: day is not YYYY-MM-DD',
    )
  })

  it('retire no later than the month after', () => {
    expect(agreementRetireNextDate('2025-05-20', '2025-03-10')).toBe('2025-04-01')
    expect(agreementRetireNextDate('2025-03-20', '2025-03-10')).toBe('2025-03-01')
  })

  it.each([
    ['2025-03-31T23:00:00Z', ['2025-03-01', '2025-04-01']],
    ['2025-03-01T01:00:00Z', ['2025-02-01', '2025-03-01']],
    ['2025-03-15T12:00:00Z', ['2025-03-01']],
    ['never', []],
  ])('around %s', (moment, months) => {
    expect(agreementPeriodStartsAround(new Date(moment))).toEqual(months)
  })
})

describe('agreement ids', () => {
  it('are the same for every day of a month and every spelling of an id', () => {
    const user = USER.toLowerCase()
    expect(contributionAgreementTemplateIdParts(USER, SPACE, 3)).toEqual([
      'contribution-agreement',
      user,
      SPACE,
      '3',
    ])
    expect(contributionAgreementOccurrenceIdParts(USER, SPACE, '2025-03-17', 'p')).toEqual([
      'contribution-agreement-occ',
      user,
      SPACE,
      '2025-03-01',
      'p',
    ])
  })

  it('refuse odd parts, the number of the agreement first', () => {
    expect(() => contributionAgreementTemplateIdParts('me', SPACE, 1.5)).toThrow(
      'contribution agreement: seq must be a positive integer',
    )
    expect(() => contributionAgreementTemplateIdParts('me', 'us', 1)).toThrow(
      'contribution agreement: userId is not a uuid',
    )
    expect(() => contributionAgreementOccurrenceIdParts(USER, 'us', 'today', 'p')).toThrow(
      'contribution agreement: spaceId is not a uuid',
    )
  })
})

it.each([
  [
    { contributionAmount: null, contributionCurrency: null },
    { kind: 'unset', answered: false },
  ],
  [
    {
      contributionAmount: 500,
      contributionCurrency: null,
      contributionAnsweredAt: new Date('2025-03-01T00:00:00Z'),
    },
    { kind: 'unset', answered: true },
  ],
  [{ contributionAmount: 0, contributionCurrency: 'EUR' }, { kind: 'none' }],
  [
    { contributionAmount: 500, contributionCurrency: 'EUR' },
    { kind: 'amount', amountMinor: 500, currency: 'EUR' },
  ],
])('reads the agreement of a member %#', (member, state) => {
  expect(contributionAgreementState(member)).toEqual(state)
})

it('knows the refusal to retire a template', () => {
  expect(isRetireInvalidBody({ code: 'retire_invalid' })).toBe(true)
  for (const body of [null, 'retire_invalid', {}]) expect(isRetireInvalidBody(body)).toBe(false)
})
