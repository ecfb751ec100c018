import { useEffect, useState } from 'react'
import { AppState, TextInput } from 'react-native'

const fieldInUse = () => TextInput.State.currentlyFocusedInput()

/**
 * A field that has the focus from the start asks for the keyboard before the modal's window has the
 * focus itself, and Android refuses. It grants it from the moment that the app's own window has lost
 * it to the modal's.
 */
export function useModalKeyboard(visible: boolean): void {
  const [before] = useState(fieldInUse)
  useEffect(() => {
    if (!visible) return
    const subscription = AppState.addEventListener('blur', () => {
      subscription.remove()
      const field = fieldInUse()
      if (!field || field === before) return
      // React Native passes over a field that has the focus already.
      field.blur()
      field.focus()
    })
    return () => subscription.remove()
  }, [visible, before])
}
