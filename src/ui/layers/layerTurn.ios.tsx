import { useIsFocused } from 'expo-router'
import {
  createContext,
  Fragment,
  type ReactNode,
  use,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { Keyboard } from 'react-native'
import { UNHEARD_LAYER_MS } from '@/platform/deadlines'
import { createStore, useStore } from '@/platform/store'

// An iPhone shows one modal at a time. It refuses another until the last one has gone, and React
// Native then takes the refused one for shown. So layers take turns.

interface Turn {
  readonly layer: object
  /** The system is letting the layer go. */
  readonly leaving: boolean
}

/** In the order of asking; the first one has the screen. */
const turns = createStore<readonly Turn[]>([])

const end = (turn: Turn) => turns.set(turns.get().filter((other) => other !== turn))

/** Asks for a turn; returns the way to give it up. */
function askForTurn(layer: object): () => void {
  const turn = { layer, leaving: false }
  turns.set([...turns.get(), turn])
  return () => {
    const [first, ...waiting] = turns.get()
    if (first !== turn) return end(turn)
    const leaving = { layer, leaving: true }
    turns.set([leaving, ...waiting])
    setTimeout(() => end(leaving), UNHEARD_LAYER_MS)
    // On its way out a field would still hear the Return key.
    Keyboard.dismiss()
  }
}

const SlotContext = createContext<{ layer: object; closing: boolean } | null>(null)

/** Keeps a layer that was closed until the system has let it go; what opens meanwhile follows it. */
export function LayerSlot({ children }: { children: ReactNode }) {
  const [layer] = useState(() => ({}))
  const isOnScreen = useStore(turns)[0]?.layer === layer
  const drawn = useRef({ content: children, closing: false, key: 0 })
  const { closing, key } = drawn.current
  if (isOnScreen && (closing || !children)) drawn.current = { ...drawn.current, closing: true }
  // Another key, so that it starts anew.
  else drawn.current = { content: children, closing: false, key: closing ? key + 1 : key }

  return (
    <SlotContext value={{ layer, closing: drawn.current.closing }}>
      <Fragment key={drawn.current.key}>{drawn.current.content}</Fragment>
    </SlotContext>
  )
}

export function useLayerTurn(wanted: boolean): { visible: boolean; onDismiss?: () => void } {
  const slot = use(SlotContext)
  const [own] = useState(() => ({}))
  const layer = slot?.layer ?? own
  // A screen that lies under another can't show its layer, which would keep all others waiting.
  const inFront = useIsFocused()
  const wants = wanted && inFront && !slot?.closing
  useLayoutEffect(() => (wants ? askForTurn(layer) : undefined), [wants, layer])

  const [first] = useStore(turns)
  return {
    visible: wants && first?.layer === layer && !first.leaving,
    onDismiss() {
      if (first?.layer === layer && first.leaving) end(first)
    },
  }
}
