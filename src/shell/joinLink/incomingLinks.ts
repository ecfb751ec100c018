import { Linking } from 'react-native'
import { type JoinLink, readJoinLink } from './joinLink'

/** Calls back with the join link that opened the app, and with each that comes later. */
export function followJoinLinks(onLink: (link: JoinLink) => void): void {
  const read = (address: string | null) => {
    const link = address && readJoinLink(address)
    if (link) onLink(link)
  }
  Linking.addEventListener('url', ({ url }) => read(url))
  // Without an answer the code can still be typed.
  Linking.getInitialURL().then(read, () => {})
}
