/** Whether the wide web layout applies; never on the phone. */
export function useWideWeb(): boolean {
  return false
}
