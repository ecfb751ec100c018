let underWay = 0

/** Runs work of several steps which a page that loads itself anew must not cut in half. */
export async function inOnePiece<T>(work: () => Promise<T>): Promise<T> {
  underWay += 1
  try {
    return await work()
  } finally {
    underWay -= 1
  }
}

/** Whether any such work is under way. */
export const isWorkUnderWay = (): boolean => underWay > 0
