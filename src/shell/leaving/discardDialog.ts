import type { Translate } from '@/i18n'
import { showConfirm } from '@/ui/layers/confirmStore'
import type { LeaveAnswers } from './leaveGuard'

/** Asks whether to give up the changes of a form; returns the way to withdraw the question. */
export const showDiscardDialog = (t: Translate, { onStay, onDiscard }: LeaveAnswers) =>
  showConfirm({
    testID: 'discard-confirm',
    title: t('form.discardTitle'),
    message: t('form.discardBody'),
    buttons: [
      { text: t('form.discardStay'), tone: 'tonal', role: 'cancel', onPress: onStay },
      { text: t('form.discardAction'), tone: 'danger', onPress: onDiscard },
    ],
    // Another question took its place: the form stays, and can be asked again.
    onDropped: onStay,
  })
