/** Until it is ended, which gives the longest time in which the page could do nothing else. */
export function watchBlocks(): () => number {
  let longest = 0
  let last = performance.now()
  const look = () => {
    const now = performance.now()
    longest = Math.max(longest, now - last)
    last = now
  }
  const timer = setInterval(look)
  return () => {
    clearInterval(timer)
    look()
    return longest
  }
}
