import { createStore } from '@/platform/store'

/** The service did not confirm the last upload, and until it does, sends nothing new. */
export const checkpointFailed = createStore(false)

/** App and service no longer understand each other. */
export const contractBroken = createStore(false)
