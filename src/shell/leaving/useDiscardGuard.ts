import {
  NavigationContext,
  NavigationRouteContext,
  PreventRemoveContext,
} from 'expo-router/react-navigation'
import { use, useEffect, useLayoutEffect, useMemo, useState } from 'react'
import { useTranslation } from '@/i18n'
import { useBrowserBackGuard } from './browserBackGuard'
import { showDiscardDialog } from './discardDialog'
import {
  allowLeave,
  askOnce,
  decideLeave,
  type LeaveGuard,
  markUnsavedForm,
  registerGuard,
  staysWith,
} from './leaveGuard'

let created = 0

function createGuard(): LeaveGuard {
  created += 1
  return {
    id: `discard-${created}`,
    dirty: false,
    bypass: false,
    asking: undefined,
    leaving: false,
    disposed: false,
    focused: () => true,
    ask: () => undefined,
    dismiss: undefined,
  }
}

type DiscardGuard = {
  /** The form calls it once it has saved, right before it closes. */
  allowLeave: () => void
  /** For a save that had to wait: whether the user still wants it, once they have answered. */
  stays: () => Promise<boolean>
}

/** Asks before a form with changes is left. */
export function useDiscardGuard(dirty: boolean): DiscardGuard {
  const { t } = useTranslation()
  const navigation = use(NavigationContext)
  const [guard] = useState(createGuard)

  useLayoutEffect(() => {
    guard.dirty = dirty
    guard.focused = () => navigation?.isFocused() ?? true
    guard.ask = (answers) => showDiscardDialog(t, answers)
  })
  useEffect(() => registerGuard(guard), [guard])

  const unsaved = dirty && !guard.bypass
  useEffect(() => markUnsavedForm(guard.id, unsaved), [guard, unsaved])
  useProtectedRoute(guard.id, unsaved)
  useBrowserBackGuard(guard, unsaved)

  useEffect(
    () =>
      navigation?.addListener('beforeRemove', (event) => {
        const { action } = event.data
        if (decideLeave({ ...guard, actionType: action.type, userClose: false }) === 'pass') return
        event.preventDefault()
        askOnce(guard, () => navigation.dispatch(action))
      }),
    [guard, navigation],
  )

  return useMemo(
    () => ({ allowLeave: () => allowLeave(guard), stays: () => staysWith(guard) }),
    [guard],
  )
}

/** Makes the phone's own back gestures ask the route too, instead of sliding it away. */
function useProtectedRoute(guardId: string, unsaved: boolean): void {
  const routeKey = use(NavigationRouteContext)?.key
  const protect = use(PreventRemoveContext)?.setPreventRemove
  useEffect(() => {
    if (routeKey === undefined) return
    protect?.(guardId, routeKey, unsaved)
    return () => protect?.(guardId, routeKey, false)
  }, [guardId, routeKey, protect, unsaved])
}
