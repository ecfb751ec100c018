import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import { answer } from '@/services/testing/fakeService'
import { openSharedSpace, type SharedSpace } from '../../../testing/data/sharedSpace'
import { softDelete } from '../access/rules'
import { db, powerSync } from '../database'
import type { NewRecord } from '../schema/records'
import { agreementCheckpoint } from './agreementCheckpoint'
import { agreementOccurrenceIds } from './agreementPairs'
import {
  agreementPostedByEngine,
  agreementPromptFor,
  legacyAmountInBudget,
  transitionPostsThisMonth,
} from './agreementPrompt'
import { reconcileContributionAgreements } from './agreementReconcile'
import { type AgreementAnswer, saveContributionAgreement } from './agreementSave'
import { agreementTemplateId, myAgreementTemplate } from './agreementTemplates'
import { contributionQuery } from './pairs'

let data: SharedSpace['data']
let spaceId: string
let mine: SharedSpace['mine']
let ours: SharedSpace['ours']
let service: SharedSpace['service']
let addLegacy: SharedSpace['addLegacy']
let leave: SharedSpace['leave']
let comeBack: SharedSpace['comeBack']

const TODAY = new Date(2026, 2, 17, 12)

beforeEach(async () => {
  const shared = await openSharedSpace()
  spaceId = shared.space.id
  ;({ data, mine, ours, service, addLegacy, leave, comeBack } = shared)
})

afterEach(() => data.close())

const save = (amountMinor: number | null, fields: Partial<AgreementAnswer> = {}) =>
  saveContributionAgreement({ spaceId, amountMinor, today: TODAY, ...fields })
const withAccounts = () => ({ fromAccountId: mine.id, targetAccountId: ours.id })

const thisMonth = async () => {
  const { link } = await agreementOccurrenceIds(data.ownerId, spaceId, '2026-03-17')
  return contributionQuery(link).execute()
}

describe('a new agreement', () => {
  it('gets its template, and posts this month if asked to', async () => {
    const templateId = await agreementTemplateId(spaceId, 1)
    expect(await save(300, { ...withAccounts(), postThisMonth: true })).toMatchObject({
      templateId,
      postedThisMonth: { ok: true, posted: true, advanced: false },
      changedThisMonth: 'none',
    })
    expect(service.calls[0]?.body).toEqual({
      amountMinor: 300,
      currency: 'EUR',
      newGeneration: true,
    })
    expect(await myAgreementTemplate(spaceId)).toMatchObject({ id: templateId, amount: 300 })
    expect(await thisMonth()).toHaveLength(2)
    expect(await agreementPostedByEngine(spaceId, TODAY)).toBe(false)
  })

  it('is refused without accounts, and skipped without a template', async () => {
    await expect(save(300)).rejects.toThrow('an agreement amount needs both accounts')
    expect(service.calls).toEqual([])
    expect(await save(null)).toMatchObject({ templateId: null, postedThisMonth: null })
    expect(service.calls[0]?.body).toEqual({ amountMinor: null, currency: 'EUR' })
  })

  it('needs the service', async () => {
    service.respond = () => Promise.reject(new TypeError('no network'))
    await expect(save(300, withAccounts())).rejects.toMatchObject({ name: 'NetworkRequiredError' })
    service.respond = () => answer(409, { code: 'contribution_agreement' })
    await expect(save(300, withAccounts())).rejects.toMatchObject({
      bodyCode: 'contribution_agreement',
    })
    expect(await data.queue()).toEqual([])
  })
})

describe('a changed agreement', () => {
  beforeEach(async () => {
    await save(300, { ...withAccounts(), postThisMonth: true })
  })

  it("changes this month's contribution once the service knows it", async () => {
    const change = () => save(500, { ...withAccounts(), changeThisMonth: true })
    await expect(change()).rejects.toMatchObject({ name: 'ContributionPendingSyncError' })
    await powerSync.execute('DELETE FROM ps_crud')
    expect(await change()).toMatchObject({ changedThisMonth: 'changed', postedThisMonth: null })
    expect(await thisMonth()).toMatchObject([{ amount: 500 }, { amount: 500 }])
    expect(await myAgreementTemplate(spaceId)).toMatchObject({ amount: 500 })
  })

  it('asks for accounts again once its own are gone, and then posts from the new ones', async () => {
    await softDelete(db, 'accounts', ours.id)
    expect(await agreementPromptFor(spaceId)).toEqual({ kind: 'pick-account', amountMinor: 300 })
    const { id: targetAccountId } = await data.add('accounts', { spaceId })
    const id = await agreementTemplateId(spaceId, 2)
    await expect(save(300, { fromAccountId: mine.id, targetAccountId })).resolves.toMatchObject({
      templateId: id,
    })
    expect(await myAgreementTemplate(spaceId)).toMatchObject({ id, targetAccountId })
    expect(await agreementPromptFor(spaceId)).toEqual({ kind: 'none' })
  })

  it('leaves a damaged template to its sound version', async () => {
    await powerSync.execute('UPDATE recurring_transactions SET currency = NULL')
    const rows = () => db.selectFrom('recurringTransactions').selectAll().execute()
    const damaged = await rows()
    expect(await reconcileContributionAgreements()).toEqual({
      mirrored: 0,
      deleted: 0,
      needsTemplate: [],
    })
    expect(await rows()).toEqual(damaged)
  })

  it('to nothing deletes the template, and what it posted', async () => {
    expect(await save(0, { changeThisMonth: true })).toMatchObject({
      changedThisMonth: 'deleted',
      postedThisMonth: null,
    })
    expect(await thisMonth()).toEqual([])
    expect(await myAgreementTemplate(spaceId)).toBeNull()
  })
})

describe('whoever leaves and comes back', () => {
  const templates = () =>
    db
      .selectFrom('recurringTransactions')
      .select(['id', 'amount', 'deletedAt'])
      .orderBy('createdAt')
      .execute()

  it('is asked anew, and agrees with one save, each time', async () => {
    for (const amount of [300, 400, 500]) {
      expect(await agreementPromptFor(spaceId)).toEqual({ kind: 'ask' })
      const before = await templates()
      const { templateId } = await save(amount, withAccounts())
      expect(await myAgreementTemplate(spaceId)).toMatchObject({ id: templateId, amount })
      expect((await templates()).slice(0, -1)).toEqual(before)
      await leave()
      await reconcileContributionAgreements()
      await comeBack()
    }
  })

  it('agrees anew on a device that has yet to hear of it', async () => {
    await save(300, withAccounts())
    await comeBack({ isSynced: false })
    const { templateId } = await save(400, withAccounts())
    expect(templateId).toBe(await agreementTemplateId(spaceId, 2))
    expect(await myAgreementTemplate(spaceId)).toMatchObject({ id: templateId, amount: 400 })
  })
})

describe('an agreement in place of a recurring contribution', () => {
  it('retires it with the service, and posts what it had still to post this month', async () => {
    const legacy = await addLegacy()
    expect(await save(300)).toMatchObject({
      templateId: await agreementTemplateId(spaceId, 1),
      postedThisMonth: { posted: true, advanced: false },
    })
    expect(service.calls[0]?.body).toEqual({
      amountMinor: 300,
      currency: 'EUR',
      retireTemplateId: legacy.id,
      localDay: '2026-03-17',
    })
    expect(await thisMonth()).toMatchObject([{ amount: 300 }, { amount: 300 }])
    expect(await myAgreementTemplate(spaceId)).toBeNull()
  })

  it('posts nothing when the old one has posted this month already', async () => {
    const legacy = await addLegacy()
    await data.add('transactions', { recurringId: legacy.id, date: new Date(2026, 2, 2) })
    expect(await save(300)).toMatchObject({ postedThisMonth: { posted: false } })
    expect(await thisMonth()).toEqual([])
  })

  it.each<[string, number | null, Partial<NewRecord<'recurringTransactions'>>, object]>([
    ['a skip', null, {}, { name: 'LegacySkipError' }],
    ['one that is due', 300, { nextDate: '2026-03-17' }, { reason: 'due' }],
    [
      'one that awaits the user',
      0,
      { nextDate: '2026-03-01', autoPost: false },
      { reason: 'awaits-confirmation' },
    ],
    ['one without its account', 300, { accountId: 'gone' }, { name: 'LegacyAccountGoneError' }],
  ])('is refused for %s, before the service hears of it', async (_, amount, fields, refusal) => {
    const { id: templateId } = await addLegacy(fields)
    await expect(save(amount)).rejects.toMatchObject({ ...refusal, templateId })
    expect(service.calls).toEqual([])
  })

  it('of nothing retires it and posts nothing', async () => {
    const legacy = await addLegacy({ accountId: 'gone' })
    expect(await save(0)).toMatchObject({ templateId: null, postedThisMonth: null })
    expect(service.calls[0]?.body).toMatchObject({ retireTemplateId: legacy.id })
  })

  it('starts with its amount in the currency of the space', async () => {
    const legacy = await addLegacy({ currency: 'USD' })
    expect(await legacyAmountInBudget(legacy, 'EUR', TODAY)).toEqual({
      ok: false,
      reason: 'no-rate',
    })
    await data.add('fxRateOverrides', { baseCurrency: 'USD', quoteCurrency: 'EUR', rate: '0.5' })
    expect(await legacyAmountInBudget(legacy, 'EUR', TODAY)).toEqual({ ok: true, minor: 100 })
    expect(transitionPostsThisMonth(legacy, TODAY)).toBe(true)
    expect(transitionPostsThisMonth(legacy, new Date(2026, 3, 1))).toBe(false)
  })
})

describe('a space asks', () => {
  const agreed = { contributionAmount: 300, contributionCurrency: 'EUR' }
  const answered = { contributionAnsweredAt: TODAY }

  it.each<[string, Partial<NewRecord<'spaceMembers'>>, ('legacy' | 'template')[]]>([
    ['ask', {}, []],
    ['none', { ...answered, contributionAmount: 0 }, []],
    ['pick-account', { ...agreed, ...answered }, []],
    ['none', { ...agreed, ...answered }, ['template']],
    ['second-template', { ...agreed, ...answered }, ['template', 'legacy']],
    ['transition', { ...agreed, ...answered }, ['legacy']],
    ['transition', {}, ['legacy']],
  ])('%s: %o %j', async (kind, terms, templates) => {
    await db
      .updateTable('spaceMembers')
      .set({ displayName: 'Anna', ...terms })
      .execute()
    for (const template of templates) {
      await addLegacy({ agreementSpaceId: template === 'template' ? spaceId : null })
    }
    expect(await agreementPromptFor(spaceId)).toMatchObject({ kind })
    agreementCheckpoint.set(false)
    expect(await agreementPromptFor(spaceId)).toEqual({ kind: 'none' })
  })
})
