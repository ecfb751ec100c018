import { commands } from './commands'

// The whole app but its screens, for tests that drive it from outside the page.
Object.assign(globalThis, commands)
