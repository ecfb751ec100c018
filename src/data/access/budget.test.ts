/*
 * Exercises budget periods and allocations against a test database that is opened before each
 * test, with RUB as the main currency, and closed after it. The period tests bring a month into
 * being through findOrCreateCurrentMonthlyPeriod, change settings or rows around it, and read back
 * what became of its limit and currency. The allocation tests plan a category's money in such a
 * month and check its identity, its return after deletion, and the rule that ties the amount to
 * the kind. The shared data variable is set anew each time, so helpers may touch it only while a
 * test runs.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { db } from '../database'
import { PERSONAL_SCOPE } from '../scope/scope'
import {
  allocationsQuery,
  createBudgetAllocation,
  createBudgetPeriod,
  findOrCreateCurrentMonthlyPeriod,
  softDeleteBudgetAllocation,
  updateBudgetAllocation,
  updateBudgetPeriod,
} from './budget'
import { findVisible } from './rules'
import { followMainCurrency, updateUserSettings } from './settings'

let data: TestData

beforeEach(async () => {
  data = await openTestData({ mainCurrency: 'RUB' })
})

afterEach(() => data.close())

/** Local time, late on the last day of January. */
const LATE = new Date(2026, 0, 31, 23, 30)

describe("the month's period", () => {
  it('comes to exist by itself, once', async () => {
    // Both calls start before either has finished, so both may find no row. The one whose insert
    // loses must come back with the winner's row instead of an error.
    const [period, same] = await Promise.all([
      findOrCreateCurrentMonthlyPeriod(LATE),
      findOrCreateCurrentMonthlyPeriod(LATE),
    ])
    expect(period).toMatchObject({
      periodStart: '2026-01-01',
      periodEnd: '2026-01-31',
      totalLimit: null,
      currency: 'RUB',
    })
    expect(same).toEqual(period)
    expect(await findOrCreateCurrentMonthlyPeriod(LATE)).toEqual(period)
    // Three calls leave a single entry in the queue: finding a month that exists writes nothing.
    expect(await data.queue()).toHaveLength(1)
  })

  it('is another one in every scope', async () => {
    const scope = { kind: 'space', spaceId: await data.addSpace({ currency: 'EUR' }) } as const
    const shared = await findOrCreateCurrentMonthlyPeriod(LATE, scope)
    const own = await findOrCreateCurrentMonthlyPeriod(LATE, PERSONAL_SCOPE)
    // The currency is that of the space, not the RUB of the user's own settings. The scope is part
    // of what the id is derived from, so the same month has two ids.
    expect(shared).toMatchObject({ spaceId: scope.spaceId, currency: 'EUR' })
    expect(shared.id).not.toBe(own.id)
  })

  it('returns afresh after it was deleted, as if right then', async () => {
    const period = await findOrCreateCurrentMonthlyPeriod(LATE)
    await updateBudgetPeriod(period.id, { totalLimit: 5_000 })
    // A minute in the past keeps the expected stamp well apart from the present, so a revival
    // stamped with the current time would fail here.
    const deletedAt = new Date(Date.now() - 60_000)
    await db.updateTable('budgetPeriods').set({ deletedAt, updatedAt: deletedAt }).execute()
    const updatedAt = new Date(deletedAt.getTime() + 1)
    // The limit of 5,000 is gone, since the period was first returned with a null limit. The stamp
    // is one millisecond after the deletion: later than it, but earlier than a limit set elsewhere
    // since.
    expect(await findOrCreateCurrentMonthlyPeriod(LATE)).toEqual({ ...period, updatedAt })
  })

  it('tells why it can not be made', async () => {
    await updateUserSettings({ mainCurrency: 'EUR' })
    // The second search after the failure finds no month for this space either, so the first error
    // reaches the caller.
    await expect(
      findOrCreateCurrentMonthlyPeriod(LATE, { kind: 'space', spaceId: 'gone' }),
    ).rejects.toMatchObject({ name: 'NotFoundError', table: 'spaces' })
  })

  it('follows the main currency while it has no spending', async () => {
    // Reads the period that is declared below it, which works because the first call comes after
    // that declaration has run.
    const currencyAfterSwitch = async (mainCurrency: string) => {
      await updateUserSettings({ mainCurrency }, { today: new Date(2026, 0, 10) })
      return (await findVisible(db, 'budgetPeriods', period.id))?.currency
    }
    const period = await findOrCreateCurrentMonthlyPeriod(LATE)
    // The first moment of February belongs to the next period.
    const february = new Date(2026, 1, 1)
    await data.add('transactions', { mainCurrency: 'RUB', date: february })
    // Spending at midnight on 1 February doesn't hold January back, and a code in lower case must
    // not end up in the period.
    expect(await currencyAfterSwitch('rub')).toBe('RUB')
    expect(await currencyAfterSwitch('EUR')).toBe('EUR')
    // Still January in local time, though in UTC it is already February for zones west of
    // Greenwich. From here on the month has spending and stays in EUR while the main currency
    // moves to USD.
    await data.add('transactions', { mainCurrency: 'EUR', date: LATE })
    expect(await currencyAfterSwitch('USD')).toBe('EUR')
  })

  it('keeps the numbers of its plans in a currency with other decimals', async () => {
    const { id: budgetPeriodId } = await findOrCreateCurrentMonthlyPeriod(LATE)
    // Amounts count the smallest unit: 1_000_00 is 1,000.00 in a currency with two decimals.
    await updateBudgetPeriod(budgetPeriodId, { totalLimit: 1_000_00 })
    const { id: categoryId } = await data.add('categories')
    await createBudgetAllocation({
      budgetPeriodId,
      categoryId,
      kind: 'fixed',
      plannedAmount: 300_00,
    })
    const plansIn = async (mainCurrency: string) => {
      await updateUserSettings({ mainCurrency }, { today: LATE })
      const [allocation] = await allocationsQuery.forPeriod(budgetPeriodId).execute()
      const period = await findVisible(db, 'budgetPeriods', budgetPeriodId)
      return [period?.totalLimit, allocation?.plannedAmount]
    }
    // Yen have no decimals, so 100,000 becomes 1,000 and 30,000 becomes 300.
    expect(await plansIn('JPY')).toEqual([1_000, 300])
    // Dinars have three decimals, so the yen amounts are multiplied by 1,000. Each switch starts
    // from the result of the one before.
    expect(await plansIn('KWD')).toEqual([1_000_000, 300_000])
    expect(await plansIn('EUR')).toEqual([1_000_00, 300_00])
  })

  it('follows a main currency chosen elsewhere, and gives way to a limit set there', async () => {
    const period = await findOrCreateCurrentMonthlyPeriod(LATE)
    // As it arrives from another device.
    await db.updateTable('userSettings').set({ mainCurrency: 'EUR' }).execute()
    await followMainCurrency(LATE)
    // Apart from the currency only the stamp moves, by one millisecond, so a limit set on another
    // device at a later time still wins.
    expect(await findVisible(db, 'budgetPeriods', period.id)).toEqual({
      ...period,
      currency: 'EUR',
      updatedAt: new Date(period.updatedAt.getTime() + 1),
    })
  })
})

it('refuses a period that ends before it starts', async () => {
  const backwards = {
    periodType: 'custom',
    periodStart: '2026-02-01',
    periodEnd: '2026-01-31',
  } as const
  await expect(createBudgetPeriod(backwards)).rejects.toMatchObject({
    issues: [{ path: ['periodEnd'], message: 'periodStart must be on or before periodEnd' }],
  })
})

describe('an allocation', () => {
  // Each call adds a new category but gets the same January period, so a test that needs one plan
  // twice must keep the result.
  const planned = async () => {
    const { id: budgetPeriodId } = await findOrCreateCurrentMonthlyPeriod(LATE)
    const { id: categoryId } = await data.add('categories')
    return { budgetPeriodId, categoryId, kind: 'fixed', plannedAmount: 500 } as const
  }

  it('exists once for a category, and returns with a new plan', async () => {
    const plan = await planned()
    const first = await createBudgetAllocation(plan)
    expect(first).toMatchObject({ plannedAmount: 500, carryOver: true })
    await softDeleteBudgetAllocation(first.id)
    expect(await allocationsQuery.forPeriod(plan.budgetPeriodId).execute()).toEqual([])
    const again = await createBudgetAllocation({ ...plan, plannedAmount: 700, carryOver: false })
    // The id is derived from the scope, the period and the category, so planning again revives the
    // deleted row and overwrites its plan.
    expect(again).toMatchObject({
      id: first.id,
      plannedAmount: 700,
      carryOver: false,
      deletedAt: null,
    })
    expect(await allocationsQuery.forPeriod(plan.budgetPeriodId).execute()).toEqual([again])
  })

  it('has a planned amount unless it is discretionary', async () => {
    const rule = 'plannedAmount must be null iff kind is discretionary'
    const plan = await planned()
    await expect(createBudgetAllocation({ ...plan, plannedAmount: null })).rejects.toThrow(rule)
    const { id } = await createBudgetAllocation(plan)
    // The patch is well formed by itself. It fails because the stored amount of 500 would remain
    // beside the new kind, so both fields have to change in one patch.
    await expect(updateBudgetAllocation(id, { kind: 'discretionary' })).rejects.toThrow(rule)
    const free = { kind: 'discretionary', plannedAmount: null } as const
    expect(await updateBudgetAllocation(id, free)).toMatchObject(free)
  })
})
