import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { FxQuote } from '@/core'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { db, powerSync } from '../database'
import { latestQuotesQuery, storeHistory } from './quotes'
import { chooseRate, type HistorySource, type RateRequest, resolveRateFor } from './resolve'

const TODAY = '2026-06-30'
const OLD_DAY = '2026-01-31'
const HISTORY: FxQuote[] = [
  { currency: 'EUR', date: OLD_DAY, perUsd: '0.8', source: 'erapi' },
  { currency: 'RUB', date: '2026-01-30', perUsd: '80' },
]

let data: TestData
beforeEach(async () => {
  data = await openTestData()
})
afterEach(() => data.close())

const request = (fields: Partial<RateRequest> = {}): RateRequest => ({
  from: 'EUR',
  to: 'RUB',
  date: OLD_DAY,
  today: TODAY,
  todayUtc: TODAY,
  ...fields,
})

const answering = (answer: Awaited<ReturnType<HistorySource['fetchHistory']>>) => ({
  fetchHistory: vi.fn<HistorySource['fetchHistory']>(async () => answer),
})
const offline = () => ({
  fetchHistory: vi.fn<HistorySource['fetchHistory']>().mockRejectedValue(new Error('offline')),
})

const cachedIds = async () => {
  const rows = await db.selectFrom('fxRatesCache').select('id').orderBy('id').execute()
  return rows.map(({ id }) => id)
}

const found = { kind: 'auto', rate: '100', date: '2026-01-30' }

// First, for only the first lookup after a start looks at the cache's version.
test('what another version of the app has cached is not used', async () => {
  await data.add('fxRates')
  await storeHistory(OLD_DAY, HISTORY)
  expect(await resolveRateFor(request(), offline())).toEqual({ kind: 'missing' })
  expect(await cachedIds()).toEqual([])
})

test('recent quotes answer for a week, and for days to come', async () => {
  await data.add('fxRates', { currency: 'EUR', date: '2026-06-20', perUsd: '0.92', source: 'peg' })
  await data.add('fxRates', { currency: 'EUR', date: '2026-06-10', perUsd: '0.5' })
  await data.add('fxRates', { currency: 'RUB', date: '2026-06-19', perUsd: '90.5' })
  const history = offline()
  const rateOn = (date: string, today = TODAY) => resolveRateFor(request({ date, today }), history)

  expect(await rateOn('2026-06-22')).toEqual({
    kind: 'auto',
    rate: '98.3695652174',
    date: '2026-06-19',
    erapi: true,
  })
  expect(await rateOn('2027-01-01', '2026-06-22')).toMatchObject({ rate: '98.3695652174' })
  expect(await rateOn('2026-06-27')).toEqual({ kind: 'missing' })
  expect(history.fetchHistory).not.toHaveBeenCalled()
})

test('a damaged quote leaves the day to the one before it', async () => {
  await data.add('fxRates', { currency: 'RUB', date: '2026-06-20', perUsd: '90' })
  await data.add('fxRates', { currency: 'EUR', date: '2026-06-18', perUsd: '0.9' })
  for (const perUsd of ['', '0', 'none', '1e-5']) {
    await data.add('fxRates', { currency: 'EUR', date: '2026-06-20', perUsd })
  }
  const { id } = await data.add('fxRates', { date: '2026-06-20' })
  await powerSync.execute('UPDATE fx_rates SET currency = NULL WHERE id = ?', [id])

  const wanted = request({ date: '2026-06-20' })
  const quotes = await latestQuotesQuery(wanted.date).execute()
  expect(chooseRate(wanted, quotes, [])).toMatchObject({ rate: '100', date: '2026-06-18' })
  expect(await resolveRateFor(wanted, offline())).toMatchObject({ rate: '100' })
})

test('an older day is asked for once', async () => {
  await data.add('fxRates')
  const history = answering({ quotes: HISTORY })
  expect(await resolveRateFor(request(), history)).toEqual(found)
  expect(await resolveRateFor(request({ from: 'eur' }), history)).toEqual(found)
  expect(history.fetchHistory.mock.calls).toEqual([[OLD_DAY]])
})

test('the rate of a day does not depend on which days were looked up before', async () => {
  await data.add('fxRates')
  const history: HistorySource = {
    fetchHistory: async (day) => ({
      quotes: [
        { currency: 'EUR', date: day, perUsd: '1' },
        { currency: 'RUB', date: day, perUsd: day === OLD_DAY ? '99' : '90' },
      ],
    }),
  }
  expect(await resolveRateFor(request(), history)).toMatchObject({ rate: '99' })
  const nextWeek = request({ date: '2026-02-02' })
  expect(await resolveRateFor(nextWeek, history)).toMatchObject({ rate: '90' })
})

test('while the service can’t be asked, a quote kept for one of the seven days before serves', async () => {
  await data.add('fxRates')
  await resolveRateFor(request(), answering({ quotes: HISTORY }))
  const rateOn = (date: string) => resolveRateFor(request({ date }), offline())
  expect(await rateOn('2026-02-06')).toEqual(found)
  expect(await rateOn('2026-02-07')).toEqual({ kind: 'missing' })
  expect(await rateOn('2026-01-29')).toEqual({ kind: 'missing' })
})

test('of several quotes for a day the newest counts, however they are listed', async () => {
  const euro = (date: string, perUsd: string): FxQuote => ({ currency: 'EUR', date, perUsd })
  const quotes = [
    euro('2026-01-29', '0.5'),
    ...HISTORY,
    euro('2026-01-30', '0.6'),
    euro('2026-02-01', '0.7'),
  ]
  expect(await resolveRateFor(request(), answering({ quotes }))).toEqual(found)
})

test('nobody is asked about a currency that has no published rates', async () => {
  const history = answering({ quotes: HISTORY })
  expect(await resolveRateFor(request({ to: 'CUP' }), history)).toEqual({ kind: 'missing' })
  expect(history.fetchHistory).not.toHaveBeenCalled()
})

test('when rates are no longer published, those cached are gone', async () => {
  await storeHistory(OLD_DAY, HISTORY)
  const history = answering({ quotes: [], published: false })
  expect(await resolveRateFor(request(), history)).toEqual({ kind: 'missing' })
  expect(await cachedIds()).toEqual([])
})

test('without any published quote on the device, the cache serves only once it is confirmed', async () => {
  await storeHistory(OLD_DAY, HISTORY)
  expect(await resolveRateFor(request(), offline())).toEqual({ kind: 'missing' })
  expect(await resolveRateFor(request(), answering({ quotes: HISTORY }))).toEqual(found)
})

test('a rate that is never found does not stir the tables that start the next search', async () => {
  const history = answering({ quotes: HISTORY })
  const search = () => resolveRateFor(request({ to: 'GBP' }), history)
  expect(await search()).toEqual({ kind: 'missing' })

  const tablesUpdated = vi.fn()
  const stop = powerSync.database.registerListener({ tablesUpdated })
  expect(await search()).toEqual({ kind: 'missing' })
  expect(tablesUpdated).not.toHaveBeenCalled()
  const [euro] = HISTORY
  if (euro) await storeHistory(OLD_DAY, [{ ...euro, perUsd: '0.9' }])
  expect(tablesUpdated).toHaveBeenCalledTimes(1)
  stop()

  const rates = await db.selectFrom('fxRatesCache').select('perUsd').orderBy('id').execute()
  expect(rates).toEqual([{ perUsd: '0.9' }, { perUsd: '80' }])
})
