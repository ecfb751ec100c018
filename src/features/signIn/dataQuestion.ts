import type { Translate } from '@/i18n'
import type { DataChoice, DataQuestion } from '@/sync'
import { showAlert } from '@/ui/layers/alert'
import { showConfirm } from '@/ui/layers/confirmStore'

/** Asks what becomes of the device's data; it can't be left open. */
export function askAboutData(question: DataQuestion, t: Translate): Promise<DataChoice> {
  if (question.kind === 'unsent') return askAboutUnsent(question.count, t)
  const { title, body } = textsOf(question, t)
  return new Promise((resolve) => {
    const buttons = question.choices.map((choice) => ({
      text: t(ACTION[choice]),
      ...(choice === 'replace' && { style: 'destructive' as const }),
      onPress: () => resolve(choice),
    }))
    showAlert(title, body, buttons, { cancelable: false })
  })
}

const ACTION = {
  keep: 'auth.migrate.keepLocal',
  replace: 'auth.migrate.useAccount',
  leave: 'auth.migrate.leaveAsIs',
} as const satisfies Record<DataChoice, string>

function textsOf(question: Exclude<DataQuestion, { kind: 'unsent' }>, t: Translate) {
  switch (question.kind) {
    case 'choice':
      return { title: t('auth.migrate.choiceTitle'), body: t('auth.migrate.choiceBody') }
    case 'replace-only': {
      const currencies = { account: question.accountCurrency, local: question.localCurrency }
      return {
        title: t('auth.migrate.currencyMismatchTitle'),
        body: t('auth.migrate.currencyMismatchBody', currencies),
      }
    }
    case 'undecidable':
      return {
        title: t('auth.migrate.undecidableTitle'),
        body:
          question.reason === 'foreign-rows'
            ? t('auth.migrate.undecidableForeignBody')
            : t('auth.migrate.undecidableCurrencyBody'),
      }
  }
}

/** Whether another account's unsent writes may go; without an answer they stay. */
function askAboutUnsent(count: number, t: Translate): Promise<DataChoice> {
  return new Promise((resolve) => {
    const leave = () => resolve('leave')
    showConfirm({
      testID: 'foreign-queue',
      title: t('auth.migrate.foreignQueueTitle', { count }),
      message: t('auth.migrate.foreignQueueBody'),
      buttons: [
        {
          text: t('auth.migrate.foreignQueueCancel'),
          tone: 'primary',
          role: 'cancel',
          onPress: leave,
        },
        {
          text: t('auth.migrate.foreignQueueWipe'),
          tone: 'danger',
          onPress: () => resolve('replace'),
        },
      ],
      onDropped: leave,
    })
  })
}
