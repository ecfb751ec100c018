export * from './clientInfo'
export * from './headers'
export * from './paths'
export * from './tables'
