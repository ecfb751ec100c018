import { expect, test } from 'vitest'
import { transactionRecord } from '../../../../testing/data/records'
import { transactionAmountView } from './amountView'

const rubles = { amount: 200_000, currency: 'RUB', amountMain: 2000, mainCurrency: 'EUR' }
const hotel = { originalAmount: 2000, originalCurrency: 'EUR', originalFxRate: '100' }
const booked = { amount: 200_000, currency: 'RUB' }
const inEuro = { amount: 2000, currency: 'EUR' }

test.for([
  ['in the main currency', {}, [{ amount: 100, currency: 'EUR' }, null, false]],
  ['in its old spelling', { mainCurrency: 'eur' }, [{ amount: 100, currency: 'EUR' }, null, false]],
  ['in another currency', rubles, [booked, { ...inEuro, kind: 'main' }, false]],
  [
    'paid in a currency that the account lacks',
    { ...rubles, ...hotel },
    [inEuro, { ...booked, kind: 'debited' }, false],
  ],
  [
    'changed since',
    { ...rubles, ...hotel, originalAmount: 3000 },
    [booked, { ...inEuro, kind: 'main' }, true],
  ],
  [
    'with half an original',
    { ...rubles, originalAmount: 2000 },
    [booked, { ...inEuro, kind: 'main' }, true],
  ],
] as const)('an amount %s', ([_name, fields, [primary, secondary, stale]]) => {
  expect(transactionAmountView(transactionRecord(fields))).toEqual({ primary, secondary, stale })
})
