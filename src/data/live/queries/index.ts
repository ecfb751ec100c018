// What screens watch: one builder for each list or record that they show. A builder takes the owner
// and, unless it is told otherwise, the active scope of the moment it is called.

export * from './accounts'
export * from './budget'
export * from './categories'
export * from './owner'
export * from './recurring'
export * from './spaces'
export * from './transactions'
