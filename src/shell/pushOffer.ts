import type { PlainMessageKey, Translate } from '@/i18n'
import {
  declinePushOffer,
  enablePush,
  type PushOfferReason,
  shouldOfferPush,
} from '@/services/push'
import { showConfirm } from '@/ui/layers/confirmStore'

const TITLE = {
  shared: 'notifications.askShared',
  recurring: 'notifications.askRecurring',
  security: 'notifications.askSecurity',
} as const satisfies Record<PushOfferReason, PlainMessageKey>

/**
 * Offers notifications on an occasion where they help, once it is known that they can still be
 * allowed. Closing the question without an answer lets it come again.
 */
export async function offerPush(reason: PushOfferReason, t: Translate): Promise<void> {
  if (!(await shouldOfferPush(reason))) return
  showConfirm({
    testID: `push-offer-${reason}`,
    title: t(TITLE[reason]),
    message: t('notifications.askHint'),
    buttons: [
      {
        text: t('notifications.notNow'),
        tone: 'tonal',
        onPress: () => declinePushOffer(reason),
      },
      { text: t('notifications.enable'), tone: 'primary', onPress: enablePush },
    ],
  })
}
