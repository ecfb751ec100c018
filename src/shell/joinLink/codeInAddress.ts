/** Only browsers have an address. */
export const codeInAddress = (): string => ''
