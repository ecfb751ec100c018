import { i18n } from '@/i18n'
import { showAlert } from './alert'

/** Asks whether to go on with what can't be undone. */
export const askBeforeLoss = (
  title: string,
  message: string,
  action: { text: string; onPress: () => unknown },
): void =>
  showAlert(title, message, [
    { text: i18n.t('common.cancel'), style: 'cancel' },
    { ...action, style: 'destructive' },
  ])
