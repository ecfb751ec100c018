import { useEffect, useRef } from 'react'
import { useGone } from '@/platform/useGone'
import { type ConfirmRequest, showConfirm } from './confirmStore'

/** Asks on behalf of one component: once that is gone, its question is withdrawn and none follows. */
export function useConfirm(): (request: ConfirmRequest) => void {
  const gone = useGone()
  const withdraw = useRef<() => void>(undefined)
  useEffect(() => () => withdraw.current?.(), [])
  return (request) => {
    if (!gone.current) withdraw.current = showConfirm(request)
  }
}
