import {
  controlSize,
  darkHero,
  darkTheme,
  type FontWeight,
  lightHero,
  lightTheme,
  palette,
  radius,
  type TextStyle,
  type ThemeColors,
  textStyles,
} from './tokens'
import { WEB_MONEY_FAMILY, WEB_TEXT_FAMILY, webFamily } from './webFonts'

const space = {
  xs: 4,
  sm: 8,
  md: 12,
  lg: 16,
  xl: 20,
  xxl: 24,
  xxxl: 32,
  xxxxl: 48,
} as const

/** Sizes of the numeric steps 1 to 16, with the weight from which each step on is drawn. */
const STEPS: readonly [size: number, weight: FontWeight][] = [
  [11, '400'],
  [12, '400'],
  [13, '400'],
  [14, '400'],
  [16, '500'],
  [18, '600'],
  [20, '600'],
  [23, '600'],
  [30, '600'],
  [46, '600'],
  [55, '600'],
  [62, '600'],
  [72, '600'],
  [92, '600'],
  [114, '600'],
  [124, '600'],
]

const numericSteps: Readonly<Record<string, TextStyle>> = Object.fromEntries(
  STEPS.map(([size, weight], index) => [
    String(index + 1),
    // Tenths keep the halves exact: 55 × 1.3 is 71.5 and rounds up.
    { size, lineHeight: Math.round((size * 13) / 10), weight, letterSpacing: 0 },
  ]),
)

/** One family: the phone loads each weight as a face of its own, the browser by family name. */
export interface FontFamily {
  readonly faces: Readonly<Record<FontWeight, string>>
  readonly web: string
}

// There is no bold file: 700 is drawn with the semi-bold face.
const textFont: FontFamily = {
  faces: {
    '400': 'SpaceGrotesk_400Regular',
    '500': 'SpaceGrotesk_500Medium',
    '600': 'SpaceGrotesk_600SemiBold',
    '700': 'SpaceGrotesk_600SemiBold',
  },
  web: webFamily(WEB_TEXT_FAMILY),
}

const moneyFont: FontFamily = {
  faces: {
    '400': 'SpaceGroteskTabular_400Regular',
    '500': 'SpaceGroteskTabular_500Medium',
    '600': 'SpaceGroteskTabular_600SemiBold',
    '700': 'SpaceGroteskTabular_600SemiBold',
  },
  web: webFamily(WEB_MONEY_FAMILY),
}

export type ThemeName = 'light' | 'dark' | 'light_hero' | 'dark_hero'

const themes: Readonly<Record<ThemeName, ThemeColors>> = {
  light: lightTheme,
  dark: darkTheme,
  light_hero: lightHero,
  dark_hero: darkHero,
}

/** Everything that a name with a dollar sign can stand for, by the set that a property reads. */
export const config = {
  tokens: { color: palette, size: controlSize, radius, space },
  fonts: { body: textFont, heading: textFont, mono: moneyFont },
  textSizes: { ...numericSteps, ...textStyles } as Readonly<Record<string, TextStyle>>,
  themes,
} as const
