import { useEffect, useEffectEvent } from 'react'
import { BackHandler } from 'react-native'

/** Lets Android's back key close what is open instead of the screen below it. */
export function useHardwareBackClose(onClose: () => void, open: boolean): void {
  const close = useEffectEvent(onClose)
  useEffect(() => {
    if (!open) return
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
      close()
      return true
    })
    return () => subscription.remove()
  }, [open])
}
