import { useLocalSearchParams, useNavigation } from 'expo-router'
import { useEffect, useMemo, useState } from 'react'
import { codeFragment, JOIN_ROUTE, type JoinLink, readJoinLink } from './joinLink'
import { pendingJoin } from './pendingJoin'

type Params = { '#': string }

const useFragment = () => useLocalSearchParams<Partial<Params>>()['#'] ?? ''

/** The join link in the page's address, in time for the first frame. It is taken up from there. */
export function useLinkInAddress(): JoinLink | null {
  const fragment = useFragment()
  const link = useMemo(() => readJoinLink(`${JOIN_ROUTE}#${fragment}`), [fragment])
  useEffect(() => {
    if (link) pendingJoin.set(link)
  }, [link])
  return link
}

/**
 * Leaves the code in the address until somebody who is signed in has the form before them, so that
 * the page can be carried to another browser. After that neither the address nor the history keeps it.
 */
export function useCodeInAddress(signedIn: boolean, code: string | null): void {
  const navigation = useNavigation<{ setParams(params: Params): void }>()
  const fragment = useFragment()
  // The navigator's first state would undo what is set before it.
  const [mounted, setMounted] = useState(false)
  useEffect(() => setMounted(true), [])

  useEffect(() => {
    if (!mounted) return
    if (signedIn && fragment) navigation.setParams({ '#': '' })
    // Their session has ended while they had the form.
    if (!signedIn && !fragment && code) navigation.setParams({ '#': codeFragment(code) })
  }, [mounted, navigation, signedIn, fragment, code])
}
