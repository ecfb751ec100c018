/** This driver takes a plain number for a floating one: 5 would be stored and uploaded as 5.0. */
export const wholeNumber = (value: number): number | bigint => BigInt(value)
