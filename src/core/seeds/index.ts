export * from './categoryNames'
export * from './ids'
export * from './seeds'
export * from './seedTexts'
