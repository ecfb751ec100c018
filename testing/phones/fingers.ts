import { fireEvent, screen } from '@testing-library/react-native'
import { Platform } from 'react-native'
import { NUMPAD_ROWS, type NumpadKey } from '@/ui/numpad/numpadKeys'

/** Where the keypad lies on the screen. */
const PAD = { x: 16, y: 380, width: 300, height: 240 }

type Place = NumpadKey | 'beside'

interface Touch {
  identifier: string
  pageX: number
  pageY: number
  locationX: number
  locationY: number
}

const down = new Map<Place, Touch>()

/** A button beside the keypad, as a view tells its place. */
export const BESIDE = { left: PAD.x, right: PAD.x + PAD.width, top: 640, bottom: 680 }

/** Phones tell where a finger is, and not the key that lies there. */
function placeOf(place: Place) {
  const row = NUMPAD_ROWS.findIndex((keys) => keys.some((name) => name === place))
  const keys: readonly Place[] = NUMPAD_ROWS[row] ?? []
  const [locationX, locationY] =
    place === 'beside'
      ? [PAD.width / 2, PAD.height + 40]
      : [
          ((keys.indexOf(place) + 0.5) / keys.length) * PAD.width,
          ((row + 0.5) / NUMPAD_ROWS.length) * PAD.height,
        ]
  return { locationX, locationY, pageX: PAD.x + locationX, pageY: PAD.y + locationY }
}

function touchAt(place: Place): Touch {
  const others = [...down.values()]
  const free = ['0', '1', '2'].find((id) => others.every(({ identifier }) => identifier !== id))
  const touch = { identifier: free ?? '', ...placeOf(place) }
  // A new finger takes the number of one that has lifted. As the first of all, it has Android
  // reckon from the place of the one that was first until then.
  const [before] = others
  if (Platform.OS !== 'android' || free !== '0' || !before) return touch
  return { ...touch, locationX: before.locationX, locationY: before.locationY }
}

/** Phones tell a keypad once where it lies, before a finger can reach it. */
export async function layOutKeypad() {
  await fireEvent(await screen.findByTestId('numpad'), 'layout', { nativeEvent: { layout: PAD } })
}

/**
 * What a finger does that has landed on `place`; `to` is where it moves. While another one is on the
 * keypad it hears of all, and an iPhone tells only so of those beside it.
 */
export async function finger(
  does: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel',
  place: Place,
  to = place,
) {
  const touch = { ...(down.get(place) ?? touchAt(place)), ...(to !== place && placeOf(to)) }
  if (does === 'touchStart' || does === 'touchMove') down.set(place, touch)
  else down.delete(place)
  const event = { nativeEvent: { touches: [...down.values()], changedTouches: [touch] } }
  const pad = screen.getByTestId('numpad')
  if (does === 'touchStart') await fireEvent(pad, 'responderStart', event)
  if (does === 'touchEnd') await fireEvent(pad, 'responderEnd', event)
  if (Platform.OS === 'android' || place !== 'beside') await fireEvent(pad, does, event)
}

export async function typeOnKeypad(...keys: readonly NumpadKey[]) {
  for (const key of keys) {
    await finger('touchStart', key)
    await finger('touchEnd', key)
  }
}
