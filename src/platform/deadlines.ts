/** How long a call over the network may take, its body included. */
export const NET_QUERY_DEADLINE_MS = 15_000

/** How long a local query may take before its screen counts as stuck. */
export const LOCAL_QUERY_DEADLINE_MS = 10_000

/** How long a screen waits in silence before it shows a skeleton. */
export const QUIET_WAIT_MS = 250

/** A layer that went with its screen can't hear when it is gone; after this long it is. */
export const UNHEARD_LAYER_MS = 1000

/** Within this time a second tap belongs to the first, and is meant for what stood there then. */
export const DOUBLE_TAP_MS = 350
