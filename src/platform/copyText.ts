import { shareText } from './shareText'

/** How a text leaves the app when the user needs it elsewhere; a phone's share sheet can copy, too. */
export const COPY_ACTION: 'copy' | 'share' = 'share'

/** Whether the text was handed on. */
export const copyText = async (text: string): Promise<boolean> =>
  (await shareText(text)) !== 'failed'
