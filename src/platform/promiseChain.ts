/** Adds a step to the chain; the promise is that step's own result. */
type PromiseChain = <T>(step: () => Promise<T> | T) => Promise<T>

/** One chain per concern: steps run one at a time, in order, whether or not earlier ones failed. */
export function createPromiseChain(): PromiseChain {
  let last: Promise<unknown> = Promise.resolve()
  return (step) => {
    const result = last.then(step)
    last = result.catch(() => {})
    return result
  }
}
