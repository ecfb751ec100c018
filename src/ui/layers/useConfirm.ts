import { useEffect, useRef } from 'react'
import { useWhenInFront } from '../page/useWhenInFront'
import { type ConfirmRequest, showConfirm } from './confirmStore'

/** Asks on behalf of one component: once that is gone, its question is withdrawn and none follows. */
export function useConfirm(): (request: ConfirmRequest) => void {
  const whenInFront = useWhenInFront()
  const withdraw = useRef<() => void>(undefined)
  useEffect(() => () => withdraw.current?.(), [])
  return (request) =>
    whenInFront(() => {
      withdraw.current = showConfirm(request)
    })
}
