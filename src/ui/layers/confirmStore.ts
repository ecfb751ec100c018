import { createStore } from '@/platform/store'
import type { ButtonVariant } from '../controls/Button'

export interface ConfirmButton {
  readonly text: string
  readonly tone: ButtonVariant
  /** Every way of closing the dialog counts as pressing the first button with the role "cancel". */
  readonly role?: 'cancel'
  readonly onPress?: () => unknown
}

/** A question to the user. */
export interface ConfirmRequest {
  readonly testID: string
  readonly title: string
  readonly message?: string | undefined
  readonly buttons: readonly ConfirmButton[]
  /** Whether the dialog may be closed without pressing one of its buttons. */
  readonly cancelable?: boolean | undefined
  /** Runs in place of any button when a newer question takes this one's place. */
  readonly onDropped?: () => void
}

const pending = createStore<ConfirmRequest | null>(null)

/** The question that waits for its answer; there is no queue. */
export const pendingConfirm: Pick<typeof pending, 'get' | 'subscribe'> = pending

/** Asks a question at once, in place of a pending one; returns the way to withdraw it. */
export function showConfirm(request: ConfirmRequest): () => void {
  const replaced = pending.get()
  pending.set(request)
  if (replaced !== request) replaced?.onDropped?.()
  return () => {
    if (pending.get() === request) pending.set(null)
  }
}

/** Takes the question away, then runs the chosen button, which may ask the next one. */
export function answerConfirm(button?: ConfirmButton): void {
  pending.set(null)
  button?.onPress?.()
}

/** What closing the dialog means: nothing, one of its buttons, or no answer. */
type Dismissal =
  | { readonly kind: 'none' }
  | { readonly kind: 'button'; readonly index: number }
  | { readonly kind: 'close' }

export function dismissal(buttons: readonly ConfirmButton[], cancelable = true): Dismissal {
  if (!cancelable) return { kind: 'none' }
  const index = buttons.findIndex(({ role }) => role === 'cancel')
  return index < 0 ? { kind: 'close' } : { kind: 'button', index }
}

/** The cancel button's name, which reads out the whole question. */
export function defaultButtonA11yLabel(text?: string, title?: string, message?: string): string {
  const parts = [text, title, message].filter((part) => !!part).map((part = '') => part.trim())
  return parts
    .map((part, index) => (index === parts.length - 1 || /[.!?:…]$/.test(part) ? part : `${part}.`))
    .join(' ')
}
