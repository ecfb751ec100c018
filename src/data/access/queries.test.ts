import { sql } from 'kysely'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { db, powerSync } from '../database'
import { accountsQuery } from './accounts'
import { reserveLiveSetsQuery } from './budget'
import { mainCurrencyQuery } from './settings'
import { mySpaceQuery, spaceAccountsQuery, spaceMembersQuery } from './spaces'
import { transactionsQuery } from './transactions'

let data: TestData

beforeEach(async () => {
  data = await openTestData({ mainCurrency: 'RUB' })
})

afterEach(() => {
  vi.unstubAllEnvs()
  return data.close()
})

it('shows the ten latest transactions, and among equals those added last', async () => {
  const date = (day: number) => new Date(Date.UTC(2026, 2, day))
  for (let day = 1; day <= 11; day += 1) await data.add('transactions', { date: date(day) })
  const added = await data.add('transactions', { date: date(11), createdAt: date(12) })
  const recent = await transactionsQuery.recent().execute()
  expect(recent[0]).toEqual(added)
  expect(recent).toHaveLength(10)
})

it.each(['America/Los_Angeles', 'Pacific/Auckland'])(
  'reads the local days of a month alone, in either stored form, in %s',
  async (zone) => {
    vi.stubEnv('TZ', zone)
    const moments = [
      new Date(2026, 2, 1),
      new Date(2026, 2, 31, 23, 59, 59, 999),
      new Date(2026, 1, 28, 23, 59, 59),
      new Date(2026, 3, 1),
    ]
    for (const date of moments) await data.add('transactions', { date })
    for (const date of moments) {
      const { id } = await data.add('transactions')
      const fromService = date
        .toISOString()
        .replace('T', ' ')
        .replace(/\.?0*Z$/, 'Z')
      await sql`update transactions set date = ${fromService} where id = ${id}`.execute(db)
    }
    const march = transactionsQuery.within({ start: '2026-03-01', end: '2026-04-01' })
    const dates = (await march.execute()).map(({ date }) => date)
    expect(dates).toEqual([moments[1], moments[1], moments[0], moments[0]])

    const { sql: text, parameters } = march.compile()
    const steps = await powerSync.getAll(`EXPLAIN QUERY PLAN ${text}`, [...parameters])
    const search = expect.stringMatching(/^SEARCH .* USING INDEX .*__date/)
    expect(steps).toContainEqual(expect.objectContaining({ detail: search }))
  },
)

describe('a shared space', () => {
  let spaceId: string

  beforeEach(async () => {
    spaceId = await data.addSpace({ name: 'Home', currency: 'EUR' })
  })

  const scope = () => ({ kind: 'space', spaceId }) as const
  const leave = () =>
    db.updateTable('spaceMembers').set({ revokedAt: new Date() }).returning('id').execute()
  const close = () =>
    db.updateTable('spaces').set({ deletedAt: new Date() }).returning('id').execute()

  it('is seen by its members only', async () => {
    await data.add('transactions', { spaceId, userId: 'partner' })
    await data.add('accounts', { spaceId, userId: 'partner' })
    expect(await transactionsQuery.list(scope()).execute()).toHaveLength(1)
    expect(await transactionsQuery.list().execute()).toEqual([])
    expect(await mainCurrencyQuery(scope()).execute()).toEqual([{ mainCurrency: 'EUR' }])
    expect(await mainCurrencyQuery().execute()).toEqual([{ mainCurrency: 'RUB' }])
    await leave()
    expect(await transactionsQuery.list(scope()).execute()).toEqual([])
    expect(await mainCurrencyQuery(scope()).execute()).toEqual([])
    expect(await mySpaceQuery().execute()).toEqual([])
    expect(await spaceAccountsQuery().execute()).toEqual([])
    expect(await spaceMembersQuery(spaceId).execute()).toEqual([])
  })

  it('offers its accounts, archived ones too, with what a contribution must know', async () => {
    await data.add('accounts')
    const account = await data.add('accounts', { spaceId, archived: true })
    await data.add('spaceMembers', { spaceId, userId: 'partner' })
    await data.add('spaceMembers', { spaceId, revokedAt: new Date(), joinedDay: '2020-01-01' })
    expect(await spaceAccountsQuery().execute()).toEqual([
      {
        id: account.id,
        name: account.name,
        currency: 'EUR',
        archived: true,
        spaceId,
        spaceName: 'Home',
        spaceCurrency: 'EUR',
        joinedAt: expect.any(Date),
        joinedDay: null,
      },
    ])
    expect(await accountsQuery.list(scope()).execute()).toEqual([account])
  })

  it('lists former members, for whom no money is set aside', async () => {
    await data.add('spaceMembers', { spaceId, userId: 'partner', revokedAt: new Date() })
    expect(await spaceMembersQuery(spaceId).execute()).toHaveLength(2)
    const category = await data.add('categories', { spaceId, userId: 'partner' })
    const account = await data.add('accounts')
    expect(await reserveLiveSetsQuery.all().execute()).toEqual([
      { kind: 'account', id: account.id, spaceId: null },
      { kind: 'category', id: category.id, spaceId: null },
      { kind: 'member', id: data.ownerId, spaceId },
    ])
    await close()
    expect(await reserveLiveSetsQuery.all().execute()).toEqual([
      { kind: 'account', id: account.id, spaceId: null },
    ])
  })
})
