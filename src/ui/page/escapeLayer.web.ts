import { useIsFocused } from 'expo-router'
import { useEffect, useEffectEvent } from 'react'
import { answerBack } from '@/platform/browserSteps.web'
import type { EscapeKind } from './escapeLayer.ts'

export type { EscapeKind } from './escapeLayer.ts'

interface Layer {
  readonly kind: EscapeKind
  readonly close: () => void
}

const layers = new Set<Layer>()

let stopAnsweringBack: (() => void) | undefined

/** Closes the topmost layer: the newest panel, else the newest screen. */
function closeTop(): void {
  const newestFirst = [...layers].reverse()
  const top = newestFirst.find(({ kind }) => kind === 'panel') ?? newestFirst[0]
  top?.close()
}

function onKeyUp(event: KeyboardEvent): void {
  if (event.key === 'Escape' && !event.isComposing) closeTop()
}

/** Back closes panels alone: from a screen the browser steps back by itself. */
function answerBackForPanels(): void {
  if ([...layers].some(({ kind }) => kind === 'panel')) {
    stopAnsweringBack ??= answerBack(closeTop)
  } else {
    stopAnsweringBack?.()
    stopAnsweringBack = undefined
  }
}

/** Lets the Escape key close a layer until the returned stop, and Android's Back if it is a panel. */
export function addEscapeLayer(layer: Layer): () => void {
  // An open dialog handles the key on the document and stops it there, before the window hears it.
  if (layers.size === 0) window.addEventListener('keyup', onKeyUp)
  layers.add(layer)
  answerBackForPanels()
  return () => {
    layers.delete(layer)
    answerBackForPanels()
    if (layers.size === 0) window.removeEventListener('keyup', onKeyUp)
  }
}

/** Lets the Escape key run `onClose` while `active` is set and the screen is the one in front. */
export function useEscapeLayer(
  onClose: () => void,
  active: boolean,
  kind: EscapeKind = 'screen',
): void {
  const focused = useIsFocused()
  const close = useEffectEvent(onClose)
  const listening = active && focused
  useEffect(() => {
    if (!listening) return
    return addEscapeLayer({ kind, close: () => close() })
  }, [listening, kind])
}
