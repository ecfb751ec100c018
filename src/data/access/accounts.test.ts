import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import {
  type AccountPatch,
  accountsQuery,
  createAccount,
  createAccountGroup,
  type NewAccount,
  updateAccount,
} from './accounts'
import { updateUserSettings } from './settings'

let data: TestData
let groupId: string

beforeEach(async () => {
  data = await openTestData({ mainCurrency: 'EUR' })
  groupId = (await createAccountGroup({ name: 'My accounts' })).id
})

afterEach(() => data.close())

const wallet = (fields: Partial<NewAccount> = {}): NewAccount => ({
  groupId,
  name: 'Wallet',
  type: 'cash',
  currency: 'USD',
  ...fields,
})

const triple = (rate: string | null, balance: number | null, currency: string | null) => ({
  initialFxRate: rate,
  initialBalanceMain: balance,
  initialMainCurrency: currency,
})
const NOTHING = triple(null, null, null)

describe('a new account', () => {
  it.each([
    ['at a rate', { initialBalance: 10_000, initialFxRate: '0.9' }, triple('0.9', 9_000, 'EUR')],
    ['without one', { initialBalance: 10_000 }, NOTHING],
    ['at 1', { initialBalance: -5, currency: 'EUR' }, triple('1.00000000', -5, 'EUR')],
  ])('states its opening balance in the main currency %s', async (_, fields, expected) => {
    expect(await createAccount(wallet(fields))).toMatchObject(expected)
  })

  it('needs a main currency only for money', async () => {
    await data.close()
    data = await openTestData({ mainCurrency: 'XYZ' })
    groupId = (await data.add('accountGroups')).id
    expect(await createAccount(wallet())).toMatchObject({ ...NOTHING, archived: false })
    await expect(createAccount(wallet({ initialBalance: 1 }))).rejects.toMatchObject({
      name: 'UnknownCurrencyError',
      code: 'XYZ',
    })
  })

  it('is refused for a group of another scope, or with a field that it has not', async () => {
    const elsewhere = await data.add('accountGroups', { spaceId: await data.addSpace() })
    await expect(createAccount(wallet({ groupId: elsewhere.id }))).rejects.toMatchObject({
      name: 'NotFoundError',
      table: 'account_groups',
    })
    const padded: NewAccount = Object.assign(wallet(), { userId: 'someone' })
    await expect(createAccount(padded)).rejects.toMatchObject({ name: 'ZodError' })
    expect(await accountsQuery.list().execute()).toEqual([])
  })
})

describe('an edited account', () => {
  const opened = () => createAccount(wallet({ initialBalance: 10_000, initialFxRate: '0.9' }))

  it.each<[string, AccountPatch, object]>([
    ['a name alone', { name: 'Purse' }, { initialBalance: 10_000, ...triple('0.9', 9_000, 'EUR') }],
    ['its rate given back', { initialFxRate: '0.90' }, triple('0.9', 9_000, 'EUR')],
    ['another balance', { initialBalance: 20_000 }, triple('0.9', 18_000, 'EUR')],
    ['no balance', { initialBalance: 0 }, NOTHING],
    ['no rate', { initialFxRate: null }, NOTHING],
    ['another currency', { currency: 'GBP' }, NOTHING],
  ])('settles its opening balance after %s', async (_, patch, expected) => {
    const { id } = await opened()
    expect(await updateAccount(id, patch)).toMatchObject(expected)
  })

  it('does not take an old rate for the one into a new main currency', async () => {
    const { id } = await opened()
    await updateUserSettings({ mainCurrency: 'GBP' })
    expect(await updateAccount(id, { name: 'Purse' })).toMatchObject(triple('0.9', 9_000, 'EUR'))
    expect(await updateAccount(id, { initialBalance: 20_000 })).toMatchObject(NOTHING)
  })

  it('is refused a rate chosen for a former main currency, where that would be used', async () => {
    const { id } = await opened()
    await updateUserSettings({ mainCurrency: 'GBP' })
    const pricedIn = 'EUR'
    const refusal = { name: 'MainCurrencyChangedError' }
    const changes: AccountPatch[] = [{ initialFxRate: '0.8' }, { initialBalance: 20_000 }]
    for (const change of changes) {
      await expect(updateAccount(id, { ...change, pricedIn })).rejects.toMatchObject(refusal)
    }
    const another = wallet({ initialBalance: 1, initialFxRate: '0.8', pricedIn })
    await expect(createAccount(another)).rejects.toMatchObject(refusal)
    expect(await updateAccount(id, { name: 'Purse', pricedIn })).toMatchObject({ name: 'Purse' })
  })

  it.each([
    ['a deleted transaction', 'transactions', 'accountId'],
    ['a transfer to it', 'transactions', 'transferAccountId'],
    ['a template', 'recurringTransactions', 'accountId'],
  ] as const)('keeps its currency once it has %s', async (_, table, field) => {
    const { id } = await opened()
    await data.add(table, { [field]: id, deletedAt: new Date() })
    await expect(updateAccount(id, { currency: 'GBP' })).rejects.toMatchObject({
      name: 'AccountCurrencyLockedError',
      accountId: id,
    })
    expect(await updateAccount(id, { currency: 'USD' })).toMatchObject({ currency: 'USD' })
  })
})
