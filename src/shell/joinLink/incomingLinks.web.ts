import { JOIN_ROUTE, type JoinLink, readJoinLink } from './joinLink'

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

/** Here it is read as the page loads, before the router sees it. */
export function readLaunchLink(): void {}
