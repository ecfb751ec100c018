import { createListeners } from '@/platform/listeners'
import { createStore } from '@/platform/store'

// Browsers may close the database's file while a page is open, which phones never do to an app.

/** Tells that the file was closed and is open again: what hung on the connection is gone. */
export const fileReopened = createListeners()

/** The file was closed and can't be opened any more. */
export const fileOutOfReach = createStore(false)
