/** Wraps work that must not overlap: calls during a run join it and get its result. */
export function singleFlight<T>(work: () => Promise<T>): () => Promise<T> {
  let running: Promise<T> | null = null

  async function run(): Promise<T> {
    try {
      return await attempt(work)
    } finally {
      running = null
    }
  }

  return () => {
    running ??= run()
    return running
  }
}

/**
 * As `singleFlight`, for work that must also see what happened while it ran: a call during a run
 * joins it and makes it run once more. All of them get the last run's result.
 */
export function repeatingFlight<T>(work: () => Promise<T>): () => Promise<T> {
  let running: Promise<T> | null = null
  let askedAgain = false

  async function run(): Promise<T> {
    try {
      for (;;) {
        askedAgain = false
        const result = await attempt(work)
        if (!askedAgain) return result
      }
    } finally {
      running = null
    }
  }

  return () => {
    askedAgain = true
    running ??= run()
    return running
  }
}

/** Starts the work at once, but lets even an immediate failure arrive after `running` is set. */
const attempt = async <T>(work: () => Promise<T>): Promise<T> => work()
