import { useLocalSearchParams, useNavigation } from 'expo-router'
import { useEffect, useLayoutEffect } from 'react'
import { codeFragment, JOIN_ROUTE, readJoinLink } from './joinLink'
import { pendingJoin } from './pendingJoin'

/**
 * Reads the join link of the page. Its code stays in the address until somebody who is signed in has
 * the form before them: until then the page may be carried to another browser. After that neither the
 * bar nor the history keeps it.
 */
export function useLinkInAddress(signedIn: boolean, code: string | null): void {
  const navigation = useNavigation<{ setParams(params: { '#': string }): void }>()
  const { '#': fragment } = useLocalSearchParams<{ '#'?: string }>()
  useLayoutEffect(() => {
    const link = readJoinLink(`${JOIN_ROUTE}#${fragment ?? ''}`)
    if (link) pendingJoin.set(link)
  }, [fragment])

  useEffect(() => {
    const show = (shown: string) => navigation.setParams({ '#': shown })
    if (signedIn && fragment) show('')
    // Their session has ended over the form.
    else if (!signedIn && !fragment && code) show(codeFragment(code))
  }, [navigation, signedIn, fragment, code])
}

/** The fragment that brought an invitation to the page in front; empty without one. */
export function codeInAddress(): string {
  const { hash } = window.location
  return readJoinLink(JOIN_ROUTE + hash) ? hash : ''
}

// A link opened where the last one was changes the page's address without loading it.
globalThis.window?.addEventListener('popstate', (event) => {
  // Where the router has been, it left its mark.
  if (window.history.state !== null || !codeInAddress()) return
  event.stopImmediatePropagation()
  window.location.reload()
})
