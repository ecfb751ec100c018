import { en } from './en'

export type { ListKey, MessageKey, MessageValues, PlainMessageKey } from './messageKey'
export { en }

// The Russian texts are still being written; until they land, Russian shows the English ones.
export const ru = en
