import { formatInviteCode, inviteCodeSchema } from '@/core'
import { WEB_APP_ORIGIN } from '@/platform/buildSettings'

// The link that invites someone to a shared budget. Its code stands in the fragment, which browsers
// send to nobody.

export const JOIN_ROUTE = '/join'
const CODE_PARAM = 'code'

/** What a join link brought: a code, or a text that can't be one. */
export type JoinLink = { kind: 'code'; code: string } | { kind: 'invalid' }

export const joinLinkOf = (code: string): string =>
  `${WEB_APP_ORIGIN}${JOIN_ROUTE}#${codeFragment(code)}`

export const codeFragment = (code: string): string => `${CODE_PARAM}=${formatInviteCode(code)}`

/** Reads an address that opened the app; null when it is no join link. */
export function readJoinLink(address: string): JoinLink | null {
  const hash = address.indexOf('#')
  if (hash < 0 || !isJoinAddress(address)) return null
  const typed = new URLSearchParams(address.slice(hash + 1)).get(CODE_PARAM)
  if (typed === null) return null
  const code = inviteCodeSchema.safeParse(typed)
  return code.success ? { kind: 'code', code: code.data } : { kind: 'invalid' }
}

/** "/join" alone, with a host, or as the app's own scheme writes it: "kavro://join". */
const isJoinAddress = (address: string): boolean =>
  /^([a-z][a-z0-9+.-]*:\/\/([^/]*\/)?|\/)join\/*$/i.test(address.replace(/[?#].*$/s, ''))
