import { i18n } from '@/i18n'
import { createStore, useStore } from '@/platform/store'
import type { AlertButton, AlertOptions } from './alert.tsx'
import { ConfirmSheet } from './ConfirmSheet'
import type { ConfirmButton } from './confirmStore'

export type { AlertButton, AlertOptions } from './alert.tsx'

interface Question {
  readonly title: string
  readonly message: string | undefined
  readonly buttons: readonly AlertButton[]
  readonly cancelable: boolean
}

/** The questions that wait for an answer; the first is on the screen. */
const waiting = createStore<readonly Question[]>([])

const TONE = { default: 'primary', cancel: 'tonal', destructive: 'danger' } as const

const dialogButton = ({ text, style = 'default', onPress }: AlertButton): ConfirmButton => ({
  text,
  tone: TONE[style],
  ...(style === 'cancel' && { role: 'cancel' }),
  ...(onPress && { onPress }),
})

/** Asks through a dialog in the page; browsers have none of their own that an app can use. */
export function showAlert(
  title: string,
  message: string | undefined,
  buttons: readonly AlertButton[],
  // Closing the dialog has to mean something: without a cancel button it would leave no answer.
  { cancelable = buttons.some(({ style }) => style === 'cancel') }: AlertOptions = {},
): void {
  // The systems' own dialogs add this button, too: one without any could not be closed.
  const offered = buttons.length > 0 ? buttons : [{ text: i18n.t('deletion.deleted.ok') }]
  waiting.set([...waiting.get(), { title, message, buttons: offered, cancelable }])
}

/** Draws the questions, one after the other; the app mounts it once. */
export function WebAlertHost() {
  const [question] = useStore(waiting)
  if (!question) return null
  return (
    <ConfirmSheet
      testID="alert"
      title={question.title}
      message={question.message}
      buttons={question.buttons.map(dialogButton)}
      cancelable={question.cancelable}
      onPress={(button) => {
        waiting.set(waiting.get().slice(1))
        button?.onPress?.()
      }}
    />
  )
}
