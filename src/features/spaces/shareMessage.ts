import { i18n, type Translate } from '@/i18n'
import { joinLinkOf } from '@/shell/joinLink/joinLink'

let last: string | undefined

/** A light-hearted first line; never the same twice in a row. */
export function nextOpener(openers: readonly string[], random = Math.random): string {
  const others = openers.filter((opener) => opener !== last)
  const choice = others.length > 0 ? others : openers
  last = choice[Math.floor(random() * choice.length)]
  return last ?? ''
}

/** What the owner sends to their partner. */
export const inviteMessage = (code: string, expires: string, t: Translate): string =>
  t('space.shareMessage', {
    opener: nextOpener(i18n.list('space.shareOpeners')),
    code,
    expires,
    link: joinLinkOf(code),
  })
