import { expect, test } from 'vitest'
import type { LoadState } from '../live/loadState'
import { usableQuotes } from './useCurrentRates'

const held: LoadState<string> = { status: 'ready', rows: ['EUR'], refreshing: true, heldSince: 5 }
const loading: LoadState<string> = { status: 'loading', since: 5 }

test.each([
  ['hold all that is needed', ['EUR'], false, { quotes: held, held: false }],
  ['lack a currency', ['EUR', 'GBP'], false, { quotes: loading, held: true }],
  ['lack one on a screen already drawn', ['EUR', 'GBP'], true, { quotes: held, held: true }],
])('while new quotes load, the former ones may %s', (_, currencies, holdFrame, usable) => {
  expect(usableQuotes(held, currencies, ['EUR', 'RUB'], holdFrame)).toEqual(usable)
})
