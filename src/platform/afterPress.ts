/** A phone hears a press wherever its button is by the end: nothing has to wait for that. */
export function afterPress(follow: () => void): void {
  follow()
}
