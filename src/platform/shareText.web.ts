import { copyText } from './copyText.web'
import { errorName } from './errorText'
import type { ShareOutcome } from './shareText.ts'

export type { ShareOutcome } from './shareText.ts'

/** Hands a text to the browser's share sheet; most computers have none, so there it is copied. */
export async function shareText(text: string): Promise<ShareOutcome> {
  try {
    await navigator.share({ text })
    return 'shared'
  } catch (error) {
    // The user has thought better of it.
    if (errorName(error) === 'AbortError') return 'shared'
  }
  return (await copyText(text)) ? 'copied' : 'failed'
}
