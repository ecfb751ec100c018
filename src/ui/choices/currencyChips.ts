import { FREQUENT_CURRENCIES } from '@/core'

type Code = string | null | undefined

/**
 * The codes of the strip: those in use first, then the frequent ones. The anchor, the currency that
 * was chosen when the user began to tap, keeps its place whatever is chosen since.
 */
export function currencyChipList(account: Code, value: Code, anchor: Code): string[] {
  const codes = [...FREQUENT_CURRENCIES]
  if (anchor && codes.includes(anchor)) {
    codes.splice(codes.indexOf(anchor), 1)
    codes.unshift(anchor)
  }
  for (const code of [anchor, value, account]) {
    if (code && !codes.includes(code)) codes.unshift(code)
  }
  return codes
}
