import { Share } from 'react-native'

/** What became of a text that the user wanted to send to someone. */
export type ShareOutcome = 'shared' | 'copied' | 'failed'

/** Hands a text to the system's share sheet. */
export async function shareText(message: string): Promise<ShareOutcome> {
  try {
    await Share.share({ message })
    return 'shared'
  } catch {
    return 'failed'
  }
}
