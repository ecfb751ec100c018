/**
 * The phone's driver stores a whole number as such up to 2,147,483,647, and a larger one as a
 * floating one: 3000000000.0. It takes no others. Rows and uploads give back the same number.
 */
export const wholeNumber = (value: number): number | bigint => value
