/** An error's class name, or the type of what was thrown: safe to log where messages may quote secrets. */
export const errorName = (error: unknown): string =>
  error instanceof Error ? error.name : typeof error

/** What an error says, for logs where its message can hold nothing private. */
export const errorText = (error: unknown): string =>
  error instanceof Error ? error.message : String(error)
