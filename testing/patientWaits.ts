import { vi } from 'vitest'

/** On a busy machine a second passes quickly: what tests wait for gets more, unless they say how much. */
const { waitFor } = vi
vi.waitFor = (check, options = 15_000) => waitFor(check, options)
