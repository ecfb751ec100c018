import { useCallback, useEffect, useRef, useState } from 'react'

/**
 * What a screen reads from the service, when it opens and on each `reload`. An answer that a newer
 * one has overtaken is dropped; `show` puts what is known already in its place.
 */
export function useRemoteLoad<Result extends { status: string }>(read: () => Promise<Result>) {
  const [load, setLoad] = useState<Result | { status: 'loading' }>({ status: 'loading' })
  const newest = useRef(0)

  const show = useCallback((result: Result | { status: 'loading' }) => {
    newest.current += 1
    setLoad(result)
  }, [])

  const reload = useCallback(async () => {
    show({ status: 'loading' })
    const own = newest.current
    const result = await read()
    if (own === newest.current) show(result)
  }, [read, show])

  useEffect(() => void reload(), [reload])
  return { load, reload, show }
}
