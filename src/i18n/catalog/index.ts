export { en } from './en'
export type { ListKey, MessageKey, MessageValues, PlainMessageKey } from './messageKey'
export { ru } from './ru'
