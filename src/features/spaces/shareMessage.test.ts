import { expect, it } from 'vitest'
import { i18n } from '@/i18n'
import { inviteMessage, nextOpener } from './shareMessage'

it('never opens two invitations in a row alike', () => {
  const openers = ['a', 'b', 'c']
  const almostOne = () => 0.999_999
  const opened = [almostOne, almostOne, almostOne, () => 0, () => 0].map((random) =>
    nextOpener(openers, random),
  )
  expect(opened).toEqual(['c', 'b', 'c', 'a', 'b'])
  expect([nextOpener(['b']), nextOpener([])]).toEqual(['b', ''])
})

it('names the code, its end and the link that fills it in', () => {
  const message = inviteMessage('AB12-CD34', '2 March, 10:00', i18n.t)
  expect(message).toMatch(
    /^.+\n\n.*AB12-CD34, valid until 2 March, 10:00\.\n.*\/join#code=AB12-CD34\n/,
  )
  expect(message).toContain('More → Shared budget → I have a code')
})
