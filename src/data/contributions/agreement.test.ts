import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { findVisible } from '../access/rules'
import { db, powerSync } from '../database'
import type { AccountRecord, NewRecord, RecurringTransactionRecord } from '../schema/records'
import { agreementCheckpoint, agreementTriggerReady } from './agreementCheckpoint'
import { agreementOccurrenceIds, agreementPeriodPosted } from './agreementPairs'
import { type AgreementOccurrence, postAgreementOccurrence } from './agreementPosting'
import { reconcileContributionAgreements } from './agreementReconcile'
import {
  agreementTemplateId,
  ensureAgreementTemplate,
  myAgreementTemplate,
} from './agreementTemplates'
import { myAgreementTerms, rememberAnswer } from './agreementTerms'
import { confirmRecurringContribution, contributionQuery, deleteContribution } from './pairs'

let data: TestData
let spaceId: string
let mine: AccountRecord
let ours: AccountRecord

const TODAY = new Date(2026, 2, 17, 12)

beforeEach(async () => {
  data = await openTestData({ mainCurrency: 'EUR' })
  spaceId = (await data.add('spaces')).id
  mine = await data.add('accounts')
  ours = await data.add('accounts', { spaceId })
  agreementCheckpoint.set(true)
})

afterEach(() => data.close())

/** Makes the owner a member who has agreed on an amount, by default 300 in the space's currency. */
const agree = (terms: Partial<NewRecord<'spaceMembers'>> = {}) =>
  data.add('spaceMembers', {
    spaceId,
    contributionAmount: 300,
    contributionCurrency: 'EUR',
    contributionAnsweredAt: new Date('2026-03-01T10:00:00Z'),
    contributionSeq: 1,
    ...terms,
  })

const addTemplate = (fields: Partial<NewRecord<'recurringTransactions'>> = {}) =>
  data.add('recurringTransactions', {
    type: 'contribution',
    amount: 300,
    accountId: mine.id,
    targetAccountId: ours.id,
    agreementSpaceId: spaceId,
    autoPost: true,
    nextDate: '2026-03-01',
    ...fields,
  })

const isLive = async ({ id }: { id: string }) =>
  (await findVisible(db, 'recurringTransactions', id)) !== null

describe('the terms', () => {
  const answer = (answeredAt: string) =>
    rememberAnswer({
      spaceId,
      userId: data.ownerId,
      amountMinor: 0,
      currency: 'EUR',
      answeredAt,
      contributionSeq: 2,
    })

  it("are the membership's, until the service has given a later answer", async () => {
    expect(await myAgreementTerms(spaceId)).toBeNull()
    await agree()
    const agreed = { spaceId, amountMinor: 300, currency: 'EUR', answered: true, seq: 1 }
    expect(await myAgreementTerms(spaceId)).toEqual(agreed)
    answer('2026-03-01T10:05:00Z')
    expect(await myAgreementTerms(spaceId)).toEqual({ ...agreed, amountMinor: 0, seq: 2 })
    answer('2026-03-01 09:00:00Z')
    expect(await myAgreementTerms(spaceId)).toEqual({ ...agreed, seq: 2 })
    answer('once')
    expect(await myAgreementTerms(spaceId)).toEqual({ ...agreed, seq: 2 })
  })
})

describe('the template of an agreement', () => {
  const ensure = (seq: number) =>
    ensureAgreementTemplate({
      spaceId,
      seq,
      amountMinor: 300,
      currency: 'eur',
      fromAccountId: mine.id,
      targetAccountId: ours.id,
      today: TODAY,
    })

  it('posts from the next month on, in place of older ones', async () => {
    await agree()
    const older = await addTemplate()
    const id = await agreementTemplateId(spaceId, 1)
    expect(await ensure(1)).toEqual({ id, created: true })
    expect(await myAgreementTemplate(spaceId)).toMatchObject({
      id,
      spaceId: null,
      currency: 'EUR',
      nextDate: '2026-04-01',
      autoPost: true,
    })
    expect(await isLive(older)).toBe(false)
  })

  it('is never made twice, even after it was deleted', async () => {
    await agree()
    await ensure(1)
    const { id } = await ensure(2)
    expect(await ensure(1)).toMatchObject({ created: false })
    expect(await myAgreementTemplate(spaceId)).toMatchObject({ id })
    await expect(ensure(0)).rejects.toThrow('seq must be a positive integer')
  })
})

describe("a month's agreed contribution", () => {
  let template: RecurringTransactionRecord
  const post = (fields: Partial<AgreementOccurrence> = {}) =>
    postAgreementOccurrence({
      templateId: template.id,
      spaceId,
      day: '2026-03-17',
      date: TODAY,
      today: TODAY,
      origin: 'engine',
      ...fields,
    })
  const nextDate = async () =>
    (await findVisible(db, 'recurringTransactions', template.id))?.nextDate

  beforeEach(async () => {
    template = await addTemplate({ amount: 5 })
  })

  it('is posted once at the agreed amount, and never again after it was deleted', async () => {
    await agree()
    expect(await post()).toEqual({ ok: true, posted: true, advanced: true })
    const { link, ...ids } = await agreementOccurrenceIds(data.ownerId, spaceId, '2026-03-01')
    const halves = await contributionQuery(link).execute()
    expect(halves).toEqual(
      expect.arrayContaining([
        expect.objectContaining({
          id: ids.personal,
          amount: 300,
          recurringId: template.id,
          agreementOrigin: 'engine',
        }),
        expect.objectContaining({
          id: ids.shared,
          amount: 300,
          recurringId: null,
          agreementOrigin: null,
        }),
      ]),
    )
    expect(await nextDate()).toBe('2026-04-01')
    await deleteContribution(link)
    expect(await post()).toEqual({ ok: true, posted: false, advanced: false })
    expect(await agreementPeriodPosted(spaceId, '2026-03-31')).toBe(true)
    expect(await agreementPeriodPosted(spaceId, '2026-04-01')).toBe(false)
  })

  it.each([
    [new Date(2026, 2, 1), true],
    [new Date(2026, 1, 28, 23, 59), false],
  ])('counts what an older template posted at %s: %s', async (date, counts) => {
    await agree()
    const { id } = await data.add('transactions', { recurringId: 'legacy', date })
    // As the service writes moments: compared as text, they would come before local ones.
    const stored = date.toISOString().replace('T', ' ')
    await powerSync.execute('UPDATE transactions SET date = ? WHERE id = ?', [stored, id])
    expect(await agreementPeriodPosted(spaceId, '2026-03-17')).toBe(false)
    expect(await post({ extraLineage: ['legacy'] })).toMatchObject({
      posted: !counts,
      advanced: true,
    })
  })

  it('is refused without a space, terms or rate', async () => {
    const refused = (reason: string) => ({ ok: false, reason })
    expect(await post()).toMatchObject(refused('space-unavailable'))
    const member = await agree({ contributionCurrency: 'USD' })
    expect(await post()).toMatchObject(refused('no-terms'))
    await db
      .updateTable('spaceMembers')
      .set({ contributionCurrency: 'EUR' })
      .where('id', '=', member.id)
      .execute()
    expect(await post({ templateId: 'gone' })).toMatchObject(refused('space-unavailable'))
    const dollars = await data.add('accounts', { currency: 'USD' })
    const accounts = { fromAccountId: dollars.id, targetAccountId: ours.id }
    expect(await post({ accounts })).toMatchObject(refused('no-rate'))
    await data.add('fxRateOverrides', { rate: '1.2' })
    expect(await post({ accounts })).toMatchObject({ posted: true })
  })

  it('stays in its month and takes no note when the user confirms it', async () => {
    await agree()
    const side = { amount: 300, fxRate: '1' }
    const confirm = (date: Date) =>
      confirmRecurringContribution(template.id, '2026-03-01', {
        from: { ...side, accountId: mine.id },
        to: { ...side, accountId: ours.id },
        date,
        note: 'for March',
      })
    await expect(confirm(new Date(2026, 3, 1))).rejects.toThrow('stays in its period')
    expect(await confirm(TODAY)).toEqual({ posted: true })
    const { link } = await agreementOccurrenceIds(data.ownerId, spaceId, '2026-03-01')
    expect(await contributionQuery(link).execute()).toMatchObject([{ note: null }, { note: null }])
  })
})

describe('templates follow the terms', () => {
  const none = { mirrored: 0, deleted: 0, needsTemplate: [] }

  it('only after the first download since the connect', async () => {
    const lastSyncedAt = new Date('2026-03-01T10:00:00.400Z')
    const status = { hasSynced: true, downloading: false, lastSyncedAt }
    expect(agreementTriggerReady(status, undefined)).toBe(true)
    expect(agreementTriggerReady({ ...status, downloading: true }, undefined)).toBe(false)
    expect(agreementTriggerReady(status, new Date(lastSyncedAt))).toBe(false)
    // The clock was set back while the app was closed.
    expect(agreementTriggerReady(status, new Date('2026-03-02T10:00:00Z'))).toBe(true)
    agreementCheckpoint.set(false)
    expect(await reconcileContributionAgreements()).toBeNull()
  })

  it('with the newest one showing the amount, and the others deleted', async () => {
    await agree()
    const newest = await addTemplate({ amount: 5, createdAt: new Date('2026-02-02T08:00:00Z') })
    const older = await addTemplate({ createdAt: new Date('2026-02-01T09:00:00Z') })
    expect(await reconcileContributionAgreements()).toEqual({ ...none, mirrored: 1, deleted: 1 })
    expect(await findVisible(db, 'recurringTransactions', newest.id)).toMatchObject({ amount: 300 })
    expect(await isLive(older)).toBe(false)
    const queued = await data.queue()
    expect(await reconcileContributionAgreements()).toEqual(none)
    expect(await data.queue()).toEqual(queued)
  })

  it.each<[string, () => Promise<unknown>, boolean]>([
    ['an answer of nothing', () => agree({ contributionAmount: 0 }), false],
    ['a membership that ended', () => agree({ revokedAt: TODAY }), false],
    ['an amount in another currency', () => agree({ contributionCurrency: 'USD' }), true],
    [
      'a space that is gone',
      async () => {
        await agree()
        await db.updateTable('spaces').set({ deletedAt: TODAY }).execute()
      },
      false,
    ],
  ])('%s', async (_, change, stays) => {
    await change()
    const plain = await addTemplate({ agreementSpaceId: null })
    const template = await addTemplate()
    await reconcileContributionAgreements()
    expect(await isLive(template)).toBe(stays)
    expect(await isLive(plain)).toBe(true)
  })

  it('once more after any number of calls during a run', async () => {
    await agree()
    const transactions = vi.spyOn(db, 'transaction')
    const runs = async (calls: number) => {
      transactions.mockClear()
      const all = Array.from({ length: calls }, () => reconcileContributionAgreements())
      expect(await Promise.all(all)).toEqual(all.map(() => ({ ...none, needsTemplate: [spaceId] })))
      // Each run looks once whether the space has its account.
      return transactions.mock.calls.length
    }
    expect(await runs(1)).toBe(1)
    expect(await runs(4)).toBe(2)
    transactions.mockRestore()
  })
})
