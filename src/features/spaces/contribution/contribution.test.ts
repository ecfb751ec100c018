import { expect, it } from 'vitest'
import { i18n } from '@/i18n'
import { accountRecord } from '../../../../testing/data/records'
import { type ContributionEntry, checkContribution } from './contributionEntry'

const DATE = new Date(2026, 2, 17)
const euros = accountRecord({ id: 'mine' })
const dollars = accountRecord({ id: 'ours', currency: 'usd' })

const check = (entry: Partial<ContributionEntry>, personal: string | null = 'EUR') =>
  checkContribution(
    {
      from: euros,
      to: { ...euros, id: 'ours' },
      amount: '10.50',
      transferRate: '',
      fromRate: '',
      toRate: '',
      date: DATE,
      note: ' ',
      ...entry,
    },
    { personal, space: 'EUR' },
    i18n.t,
  )

it('credits the same amount within one currency', () => {
  const side = { amount: 1050, fxRate: '1', pricedIn: 'EUR' }
  expect(check({})).toEqual({
    ok: true,
    input: {
      from: { accountId: 'mine', ...side },
      to: { accountId: 'ours', ...side },
      date: DATE,
      note: null,
    },
  })
})

it('prices each side in the main currency of its own budget', () => {
  const entry = { to: dollars, transferRate: '2', fromRate: '0,5', toRate: '0.25' }
  expect(check(entry, 'GBP')).toMatchObject({
    input: {
      from: { amount: 1050, fxRate: '0.5', pricedIn: 'GBP' },
      to: { amount: 2100, fxRate: '0.25', pricedIn: 'EUR' },
    },
  })
})

it.each<[string, Partial<ContributionEntry>, string | null, string]>([
  ['from', { from: undefined, to: undefined }, 'EUR', 'account'],
  ['to', { to: undefined }, 'EUR', 'account'],
  ['amount', { amount: '0' }, 'EUR', 'valid amount'],
  ['amount', { amount: '1.234' }, 'EUR', '2'],
  ['amount', { amount: '99999999999999999' }, 'EUR', 'valid amount'],
  ['transferRate', { to: dollars }, 'EUR', 'greater than zero'],
  ['transferRate', { to: dollars, transferRate: '0.00001' }, 'EUR', 'usd'],
  ['fromRate', {}, 'GBP', 'valid rate'],
  ['toRate', { to: dollars, transferRate: '1', toRate: '0.00001' }, 'EUR', 'EUR'],
  ['end', {}, null, 'save'],
])('says at "%s" what is wrong with %j in %s', (place, entry, personal, words) => {
  const text = expect.stringContaining(words)
  expect(check(entry, personal)).toEqual({ ok: false, place, text })
})
