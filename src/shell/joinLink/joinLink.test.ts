import { expect, it } from 'vitest'
import { joinLinkOf, readJoinLink } from './joinLink'

it('reads the links that it writes', () => {
  const link = joinLinkOf('ab12cd34')
  expect(link).toMatch(/\/join#code=AB12-CD34$/)
  expect(readJoinLink(link)).toEqual({ kind: 'code', code: 'AB12CD34' })
})

it.each([
  ['/join#code=ab12-cd34', 'AB12CD34'],
  ['kavro://join/?x=1#code=OIL2%20CD34', '0112CD34'],
  ['https://kavro.example/join/#other=1&code=AB12CD34', 'AB12CD34'],
  ['/join#code=AB12', 'invalid'],
  ['/join#code=AB12CD3U', 'invalid'],
  ['/join#other=1', null],
  ['/join', null],
  ['/joined#code=AB12CD34', null],
  ['https://kavro.example/space/join#code=AB12CD34', null],
])('%s', (address, result) => {
  const link = readJoinLink(address)
  expect(link?.kind === 'code' ? link.code : (link?.kind ?? null)).toBe(result)
})
