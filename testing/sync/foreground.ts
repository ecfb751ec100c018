import { createListeners } from '@/platform/listeners'

// A device process has no window to look at: tests tell it when its user comes back.

const returns = createListeners()

export const subscribeAppForeground = returns.add
export const isAppActive = (): boolean => true
export const comeToFront = returns.tell
