import { PUSH_CHANNELS, type PushChannel } from '@/core'
import type { Notifications } from '@/platform/notifications'

const PUSH_CHANNEL_IMPORTANCE: Readonly<Record<PushChannel, 'high' | 'default'>> = {
  security: 'high',
  shared: 'default',
  recurring: 'default',
  reports: 'default',
}

/** Creates the Android channels, or gives them their names in the current language. */
export async function ensurePushChannels(
  notifications: Pick<Notifications, 'setChannel'>,
  channelName: (channel: PushChannel) => string,
): Promise<void> {
  for (const channel of PUSH_CHANNELS) {
    const importance = PUSH_CHANNEL_IMPORTANCE[channel]
    await notifications.setChannel(channel, { name: channelName(channel), importance })
  }
}
