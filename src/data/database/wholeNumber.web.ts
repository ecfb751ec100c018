/** A browser's driver would do as the phone's, and that of the tests with every plain number. */
export const wholeNumber = (value: number): number | bigint => BigInt(value)
