import { fireEvent, screen } from '@testing-library/react-native'
import { NUMPAD_ROWS, type NumpadKey } from '@/ui/numpad/numpadKeys'

const SIZE = { x: 0, y: 0, width: 300, height: 240 }

/** What a finger does on the keypad. Phones tell its place, and not the key that lies there. */
export async function finger(does: 'touchStart' | 'touchEnd' | 'touchCancel', key: NumpadKey) {
  const keypad = await screen.findByTestId('numpad')
  await fireEvent(keypad, 'layout', { nativeEvent: { layout: SIZE } })
  const row = NUMPAD_ROWS.findIndex((keys) => keys.some((name) => name === key))
  const keys: readonly NumpadKey[] = NUMPAD_ROWS[row] ?? []
  const touch = {
    locationX: ((keys.indexOf(key) + 0.5) / keys.length) * SIZE.width,
    locationY: ((row + 0.5) / NUMPAD_ROWS.length) * SIZE.height,
  }
  await fireEvent(keypad, does, { nativeEvent: { changedTouches: [touch] } })
}

export async function typeOnKeypad(...keys: readonly NumpadKey[]) {
  for (const key of keys) {
    await finger('touchStart', key)
    await finger('touchEnd', key)
  }
}
