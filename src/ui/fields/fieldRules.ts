import type { KeyboardTypeOptions, TextInputProps } from 'react-native'
import type { PlatformName } from '@/platform/device'

/** The name an input is read by: its own, else the visible label. */
export function fieldA11yName(label?: string, ownName?: string): { 'aria-label'?: string } {
  const name = ownName ?? label
  return name ? { 'aria-label': name } : {}
}

/** Hides the text of a password until it is revealed. */
export function secureProps(
  platform: PlatformName,
  secure: boolean,
  revealed: boolean,
): Pick<TextInputProps, 'secureTextEntry'> & { type?: 'password' } {
  if (!secure) return {}
  // Only the browser has a kind of input for passwords.
  return {
    secureTextEntry: !revealed,
    ...(platform === 'web' && !revealed && { type: 'password' }),
  }
}

/** The keyboard for amounts: a decimal pad has no minus key. */
export function moneyKeyboardType(
  platform: PlatformName,
  allowNegative: boolean,
): KeyboardTypeOptions {
  if (!allowNegative) return 'decimal-pad'
  return platform === 'ios' ? 'numbers-and-punctuation' : 'numeric'
}

/** The same for a browser's on-screen keyboard. */
export function moneyInputMode(
  platform: PlatformName,
  allowNegative: boolean,
): Pick<TextInputProps, 'inputMode'> {
  if (platform !== 'web') return {}
  return { inputMode: allowNegative ? 'text' : 'decimal' }
}
