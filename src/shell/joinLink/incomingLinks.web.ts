import { JOIN_ROUTE, type JoinLink, joinLinkOf, readJoinLink } from './joinLink'

const KEPT = 'kavro.join.link'

export function followJoinLinks(onLink: (link: JoinLink) => void): void {
  const page = globalThis.window
  if (!page) return
  // Takes the code out of the address: neither the bar nor the history keeps it.
  const read = () => {
    const link = readJoinLink(page.location.pathname + page.location.hash)
    if (!link) return
    page.history.replaceState(page.history.state, '', JOIN_ROUTE)
    onLink(link)
  }
  read()
  // A link opened where the last one was changes the page's address without loading it.
  page.addEventListener('popstate', read)
}

/** A sign-in loads a new page, which finds the link in the storage of this tab. */
export function keepLink(link: JoinLink | null): void {
  try {
    if (link?.kind === 'code') sessionStorage.setItem(KEPT, joinLinkOf(link.code))
    else sessionStorage.removeItem(KEPT)
  } catch {
    // Without storage the code has to be typed after the sign-in.
  }
}

export function keptLink(): JoinLink | null {
  try {
    const kept = sessionStorage.getItem(KEPT)
    return kept === null ? null : readJoinLink(kept)
  } catch {
    return null
  }
}
