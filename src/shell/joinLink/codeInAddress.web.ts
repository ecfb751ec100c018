import { JOIN_ROUTE, readJoinLink } from './joinLink'

/**
 * The fragment that an invitation has brought to the page in front, be it the sign-in on the way;
 * empty without one.
 */
export function codeInAddress(): string {
  const { hash } = window.location
  return readJoinLink(JOIN_ROUTE + hash) ? hash : ''
}
