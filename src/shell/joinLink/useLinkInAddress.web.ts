import { useLocalSearchParams, useNavigation } from 'expo-router'
import { useEffect, useLayoutEffect, useState } from 'react'
import { codeFragment, JOIN_ROUTE, readJoinLink } from './joinLink'
import { pendingJoin } from './pendingJoin'

type Params = { '#': string }

/**
 * Takes up the join link in the page's address. Its code stays there until somebody who is signed in
 * has the form before them, so that the page can be carried to another browser. After that neither
 * the address nor the history keeps it.
 */
export function useLinkInAddress(signedIn: boolean, code: string | null): void {
  const navigation = useNavigation<{ setParams(params: Params): void }>()
  const { '#': fragment } = useLocalSearchParams<Partial<Params>>()
  useLayoutEffect(() => {
    const link = readJoinLink(`${JOIN_ROUTE}#${fragment ?? ''}`)
    if (link) pendingJoin.set(link)
  }, [fragment])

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
