import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import { agreementOccurrenceIds } from '@/data/contributions/agreementPairs'
import { NetworkRequiredError } from '@/data/contributions/agreementSave'
import { db } from '@/data/database'
import { localDayOf } from '@/i18n'
import { ApiError } from '@/services'
import { openSharedSpace, type SharedSpace } from '../../../../testing/data/sharedSpace'
import { closeCard, isFreshSpace, markFreshSpace } from './marks'
import { newMonthOf } from './newMonth'
import { agreementRefusalKey } from './refusal'
import { saveAnswer } from './saveAnswer'
import { agreementOffers, readAgreementFacts } from './sheetFacts'

let data: SharedSpace['data']
let space: SharedSpace['space']
let mine: SharedSpace['mine']
let ours: SharedSpace['ours']
let service: SharedSpace['service']
let addLegacy: SharedSpace['addLegacy']

const NOW = new Date(2026, 2, 2, 12)

beforeEach(async () => {
  ;({ data, space, mine, ours, service, addLegacy } = await openSharedSpace())
})

afterEach(() => data.close())

const agreeOn = (contributionAmount: number | null) =>
  db
    .updateTable('spaceMembers')
    .set({ contributionAmount, contributionCurrency: 'EUR', contributionAnsweredAt: NOW })
    .execute()

describe('the question', () => {
  it('contributes for this month too when the user has just joined', async () => {
    const ask = async () => {
      const facts = await readAgreementFacts(space, 'ask', NOW)
      return { ...facts, ...agreementOffers(facts, 'ask', 100, NOW) }
    }
    const offered = { amount: null, accounts: true, postThisMonth: true, skip: true }
    expect(await ask()).toMatchObject({ ...offered, startsThisMonth: false })
    await markFreshSpace(space.id)
    expect(await ask()).toMatchObject({ ...offered, startsThisMonth: true })

    await saveAnswer({ spaceId: space.id, amountMinor: null, today: NOW })
    expect(await isFreshSpace(space.id)).toBe(false)
  })

  it('starts with what an older repeat pays, and lets nobody skip it', async () => {
    const facts = async () => {
      const found = await readAgreementFacts(space, 'ask', NOW)
      return { ...found, ...agreementOffers(found, 'ask', 100, NOW) }
    }
    const legacy = await addLegacy({ nextDate: '2026-04-01' })
    expect(await facts()).toMatchObject({
      amount: 200,
      accounts: false,
      postThisMonth: true,
      skip: false,
    })
    await db.updateTable('recurringTransactions').set({ nextDate: '2026-03-20' }).execute()
    expect(await facts()).toMatchObject({ monthPosted: false, postThisMonth: false })
    await data.add('transactions', { recurringId: legacy.id, date: NOW })
    expect(await facts()).toMatchObject({ monthPosted: true, postThisMonth: false })
    await db.updateTable('recurringTransactions').set({ currency: 'USD' }).execute()
    expect(await facts()).toMatchObject({ amount: null })
  })

  it('asks an editor neither for this month nor for accounts that are known', async () => {
    await agreeOn(300)
    await addLegacy({ agreementSpaceId: space.id })
    const facts = await readAgreementFacts(space, 'edit', NOW)
    expect(facts).toMatchObject({ amount: 300, canChangeMonth: false })
    expect(agreementOffers(facts, 'edit', 300, NOW)).toEqual({
      accounts: false,
      postThisMonth: false,
      monthPosted: false,
      changeThisMonth: false,
      cancel: true,
      skip: false,
    })
  })
})

describe('an answer', () => {
  it('waits for what an older repeat owes, and is then saved once', async () => {
    const today = new Date()
    const { id } = await addLegacy({ nextDate: localDayOf(today), rrule: 'FREQ=DAILY' })
    await saveAnswer({ spaceId: space.id, amountMinor: 300, today, retireTemplateId: id })
    expect(service.calls).toHaveLength(1)
    const posted = await db.selectFrom('transactions').select('amount').execute()
    expect(posted).toEqual([{ amount: 200 }, { amount: 200 }])
  })

  it('that can’t be followed this month says so, though the service took it', async () => {
    ours = await data.add('accounts', { spaceId: space.id, currency: 'USD' })
    const accounts = { fromAccountId: mine.id, targetAccountId: ours.id }
    const answer = { spaceId: space.id, amountMinor: 300, today: NOW, ...accounts }
    const failure = await saveAnswer({ ...answer, postThisMonth: true }).catch((error) => error)
    expect(agreementRefusalKey(failure)).toBe('space.agreement.refusal.month-no-rate')
    expect(service.calls).toHaveLength(1)
  })

  it.each([
    [new ApiError('network', 0, [], null, null, 'contribution_agreement'), 'network'],
    [new ApiError('validation', 409, [], null, null, 'contribution_agreement'), 'agreement'],
    [new ApiError('validation', 409, [], null, null, 'retire_invalid'), 'retire-invalid'],
    [new NetworkRequiredError(), 'network'],
    [new Error('disk'), 'failed'],
  ])('%s reads "%s"', (error, word) => {
    expect(agreementRefusalKey(error)).toBe(`space.agreement.refusal.${word}`)
  })
})

it('tells of a month that began by itself, for three days or until it is read', async () => {
  await agreeOn(300)
  expect(await newMonthOf(space.id, NOW)).toBeNull()
  const { personal: id } = await agreementOccurrenceIds(data.ownerId, space.id, '2026-03-01')
  await data.add('transactions', { id, agreementOrigin: 'engine' })

  const month = '2026-03-01'
  expect(await newMonthOf(space.id, NOW)).toEqual({ amountMinor: 300, currency: 'EUR', month })
  expect(await newMonthOf(space.id, new Date(2026, 2, 4))).toBeNull()
  closeCard(space.id, month)
  expect(await newMonthOf(space.id, NOW)).toBeNull()
})
