/** Calls back once the way back to a screen is over; on phones it is when the screen is in front. */
export function afterWayBack(_path: string, follow: () => void): () => void {
  follow()
  return () => {}
}
