import { moneyFractionDigits } from '@/core'

export type NumpadKey =
  '0' | '1' | '2' | '3' | '4' | '5' | '6' | '7' | '8' | '9' | '00' | 'sep' | 'back'

export const NUMPAD_ROWS = [
  ['1', '2', '3'],
  ['4', '5', '6'],
  ['7', '8', '9'],
  ['sep', '0', '00', 'back'],
] as const satisfies readonly (readonly NumpadKey[])[]

const partOf = <Part>(parts: readonly Part[], share: number): Part | undefined =>
  parts[Math.floor(share * parts.length)]

/**
 * The key nearest to a place, which is given in shares of the keypad's width and height; none for a
 * place beside the keypad.
 */
export const keyAt = (x: number, y: number): NumpadKey | null =>
  partOf<NumpadKey>(partOf<readonly NumpadKey[]>(NUMPAD_ROWS, y) ?? [], x) ?? null

/** What a keypad types into, and how. */
type NumpadRules = { separator: string; maxFraction: number }

/** The typed text; while `armed`, the next key starts it anew. */
export type NumpadEntry = { value: string; armed: boolean }

/** The text after one more key; a key that the currency has no room for changes nothing. */
function applyNumpadKey(text: string, key: NumpadKey, rules: NumpadRules): string {
  switch (key) {
    case 'back':
      return text.slice(0, -1)
    case 'sep':
      if (rules.maxFraction <= 0 || moneyFractionDigits(text) >= 0) return text
      return (text || '0') + rules.separator
    case '00':
      return applyNumpadKey(applyNumpadKey(text, '0', rules), '0', rules)
    default:
      if (text === '0') return key
      return moneyFractionDigits(text) >= Math.max(0, rules.maxFraction) ? text : text + key
  }
}

/** The same for a text that may be armed. Erasing keeps it, so that its end can be mended. */
export function applyNumpadEntry(
  { value, armed }: NumpadEntry,
  key: NumpadKey,
  rules: NumpadRules,
): NumpadEntry {
  if (!armed || key === 'back') return { value: applyNumpadKey(value, key, rules), armed: false }
  const replaced = applyNumpadKey('', key, rules)
  return replaced === '' ? { value, armed } : { value: replaced, armed: false }
}

/** The keypad's key for a key of a real keyboard; null for all others. */
export function numpadKeyOf(key: string): NumpadKey | null {
  if (key === 'Backspace') return 'back'
  if (key === '.' || key === ',') return 'sep'
  return isDigit(key) ? key : null
}

const DIGITS = ['1', '2', '3', '4', '5', '6', '7', '8', '9', '0'] as const

const isDigit = (key: string): key is (typeof DIGITS)[number] =>
  DIGITS.some((digit) => digit === key)
