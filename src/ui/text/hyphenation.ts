import type { TextProps, TextStyle } from 'react-native'
import { type PlatformName, platformName } from '@/platform/device'

const AUTO_HYPHENS: TextStyle & { readonly hyphens: 'auto' } = { hyphens: 'auto' }

/** Lets long words break inside, where the platform can do it. */
export function hyphenationProps(
  platform: PlatformName = platformName,
): Pick<TextProps, 'android_hyphenationFrequency' | 'style'> {
  if (platform === 'android') return { android_hyphenationFrequency: 'full' }
  return platform === 'web' ? { style: AUTO_HYPHENS } : {}
}
