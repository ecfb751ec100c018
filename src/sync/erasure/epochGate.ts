/** The wait after a first failed confirmation; each further failure doubles it. */
const EPOCH_RETRY_BASE_MS = 5_000
const EPOCH_RETRY_MAX_MS = 300_000

type GateParts = {
  /** Whether uploads wait for the account's epoch. */
  pending(): Promise<boolean>
  /** Asks the service; true when nothing is waited for any more. */
  confirm(): Promise<boolean>
  now?: () => number
}

/**
 * Tells before every upload whether it may go, and asks the service no more often than is decent.
 * Its clock only ever runs forward: a device clock that is set back must not hold uploads up.
 */
export function createEpochGate({
  pending,
  confirm,
  now = () => performance.now(),
}: GateParts): () => Promise<boolean> {
  let failures = 0
  let nextAttemptAt = 0

  return async () => {
    if ((await pending()) && !(await confirmedInTime())) return false
    failures = 0
    nextAttemptAt = 0
    return true
  }

  async function confirmedInTime(): Promise<boolean> {
    if (now() < nextAttemptAt) return false
    if (await confirm()) return true
    failures += 1
    nextAttemptAt = now() + Math.min(EPOCH_RETRY_BASE_MS * 2 ** (failures - 1), EPOCH_RETRY_MAX_MS)
    return false
  }
}
