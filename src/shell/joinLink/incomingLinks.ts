import { Linking } from 'react-native'
import { type JoinLink, readJoinLink } from './joinLink'

type OnLink = (link: JoinLink) => void

const read = (address: string | null, onLink: OnLink) => {
  const link = address && readJoinLink(address)
  if (link) onLink(link)
}

/** Calls back with each join link that reaches the open app. */
export function followJoinLinks(onLink: OnLink): void {
  Linking.addEventListener('url', ({ url }) => read(url, onLink))
}

/**
 * Calls back with the join link that the app was opened by. Android may end its window and keep the
 * code running: the next window has a link of its own.
 */
export function readLaunchLink(onLink: OnLink): void {
  // Without an answer the code can still be typed.
  Linking.getInitialURL().then(
    (address) => read(address, onLink),
    () => {},
  )
}
