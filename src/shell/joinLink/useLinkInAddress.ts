/** Apps are handed their links. */
export function useLinkInAddress(_signedIn: boolean, _code: string | null): void {}
