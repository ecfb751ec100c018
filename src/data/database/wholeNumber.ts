/** The phone's driver stores a whole number as such by itself. */
export const wholeNumber = (value: number): number | bigint => value
