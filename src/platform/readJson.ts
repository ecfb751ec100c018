/** What a JSON text holds; undefined when there is none, or it can't be read. */
export function readJson(text: string | null): unknown {
  try {
    return JSON.parse(text ?? '')
  } catch {
    return undefined
  }
}
