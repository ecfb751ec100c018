import type { JoinLink } from './joinLink'

/** Apps are handed their links. */
export const useLinkInAddress = (): JoinLink | null => null

export function useCodeInAddress(_signedIn: boolean, _code: string | null): void {}
