/** Only browsers show an address: apps are handed their links. */
export function useLinkInAddress(_signedIn: boolean, _code: string | null): void {}

export const codeInAddress = (): string => ''
