/** The colour roles that every theme defines in full. */
export interface ThemeColors {
  readonly background: string
  readonly surface: string
  readonly surfaceAlt: string
  /** The chosen one of several segments on `surfaceAlt`. */
  readonly segment: string
  readonly color: string
  readonly textSecondary: string
  readonly textTertiary: string
  readonly borderColor: string
  readonly hairline: string
  readonly inputBorder: string
  readonly brand: string
  readonly brandTint: string
  readonly onBrandFill: string
  readonly brandText: string
  readonly successText: string
  readonly warningText: string
  readonly dangerText: string
  readonly successFill: string
  readonly onSuccessFill: string
  readonly warningFill: string
  readonly onWarningFill: string
  readonly dangerFill: string
  readonly onDangerFill: string
  readonly transferText: string
  readonly plannedText: string
  readonly scrim: string
  readonly shadowFloat: string
}

/** Colour tokens shared by every theme; all other colours are theme roles. */
export const palette = { transparent: 'transparent' } as const

export const lightTheme: ThemeColors = {
  background: '#eef3f1',
  surface: '#ffffff',
  surfaceAlt: '#e3ebe8',
  segment: '#ffffff',
  color: '#0f1f1a',
  textSecondary: '#4d625b',
  textTertiary: '#4d625b',
  borderColor: '#d3ddd9',
  hairline: '#d3ddd9',
  inputBorder: '#6c817a',
  brand: '#05443d',
  brandTint: '#d4e7df',
  onBrandFill: '#ffffff',
  brandText: '#05443d',
  successText: '#17693c',
  warningText: '#7a5200',
  dangerText: '#b3261e',
  successFill: '#d4e7df',
  onSuccessFill: '#0f1f1a',
  warningFill: '#fbefd4',
  onWarningFill: '#7a5200',
  dangerFill: '#fbe3e0',
  onDangerFill: '#b3261e',
  transferText: '#1e3c7a',
  plannedText: '#72243c',
  scrim: 'rgba(8,24,19,0.42)',
  shadowFloat: 'rgba(8,40,32,0.14)',
}

export const darkTheme: ThemeColors = {
  background: '#0b110e',
  surface: '#141c17',
  surfaceAlt: '#1c2620',
  segment: '#3a4b42',
  color: '#e6ece9',
  textSecondary: '#9dafa7',
  textTertiary: '#9dafa7',
  borderColor: '#26322c',
  hairline: '#26322c',
  inputBorder: '#647a71',
  brand: '#7fd8a8',
  brandTint: '#213a2e',
  onBrandFill: '#03261d',
  brandText: '#7fd8a8',
  successText: '#7fd8a8',
  warningText: '#f0c46a',
  dangerText: '#ff8f85',
  successFill: '#213a2e',
  onSuccessFill: '#e6ece9',
  warningFill: '#2e2410',
  onWarningFill: '#f0c46a',
  dangerFill: '#3a1714',
  onDangerFill: '#ff8f85',
  transferText: '#a9c1f5',
  plannedText: '#f2a7bd',
  scrim: 'rgba(0,0,0,0.6)',
  shadowFloat: 'rgba(0,0,0,0.5)',
}

/** The deep green block of hero cards inside the light scheme. */
export const lightHero: ThemeColors = {
  background: '#05443d',
  surface: '#05443d',
  surfaceAlt: '#05443d',
  segment: '#05443d',
  color: '#ffffff',
  textSecondary: '#a9cfc2',
  textTertiary: '#a9cfc2',
  borderColor: 'rgba(255,255,255,0.18)',
  hairline: 'rgba(255,255,255,0.18)',
  inputBorder: '#a9cfc2',
  brand: '#a8e6c9',
  brandTint: '#05443d',
  onBrandFill: '#05443d',
  brandText: '#a8e6c9',
  successText: '#a8e6c9',
  warningText: '#f0c46a',
  dangerText: '#ff8f85',
  successFill: '#a8e6c9',
  onSuccessFill: '#05443d',
  warningFill: '#2e2410',
  onWarningFill: '#f0c46a',
  dangerFill: '#3a1714',
  onDangerFill: '#ff8f85',
  transferText: '#a9c1f5',
  plannedText: '#f2a7bd',
  scrim: 'rgba(8,24,19,0.42)',
  shadowFloat: 'rgba(8,40,32,0.14)',
}

/** The deep green block of hero cards inside the dark scheme. */
export const darkHero: ThemeColors = {
  background: '#0f3a2c',
  surface: '#0f3a2c',
  surfaceAlt: '#0f3a2c',
  segment: '#0f3a2c',
  color: '#e9f7f0',
  textSecondary: '#93c4b0',
  textTertiary: '#93c4b0',
  borderColor: 'rgba(233,247,240,0.18)',
  hairline: 'rgba(233,247,240,0.18)',
  inputBorder: '#93c4b0',
  brand: '#7fd8a8',
  brandTint: '#0f3a2c',
  onBrandFill: '#0f3a2c',
  brandText: '#7fd8a8',
  successText: '#7fd8a8',
  warningText: '#f0c46a',
  dangerText: '#ff8f85',
  successFill: '#7fd8a8',
  onSuccessFill: '#0f3a2c',
  warningFill: '#2e2410',
  onWarningFill: '#f0c46a',
  dangerFill: '#3a1714',
  onDangerFill: '#ff8f85',
  transferText: '#a9c1f5',
  plannedText: '#f2a7bd',
  scrim: 'rgba(0,0,0,0.6)',
  shadowFloat: 'rgba(0,0,0,0.5)',
}

/** Icon sizes, read as plain numbers. */
export const iconSize = { md: 20, nav: 22 } as const

/** Sizes of controls and their parts ("$touch", "$chip"). */
export const controlSize = {
  touch: 48,
  chip: 40,
  key: 44,
  tile: 40,
  fab: 56,
  row: 64,
  handleW: 36,
  handleH: 4,
  track: 6,
  switchW: 52,
  switchH: 32,
  dotOff: 16,
  dotOn: 24,
  radio: 22,
  pillW: 56,
  pillH: 32,
  avatar: 44,
  stepMark: 32,
  avatarBadge: 20,
  codeCellH: 52,
  rowLabel: 96,
  sideNav: 176,
  contentMax: 1280,
  formMax: 640,
  webControl: 36,
  infoHint: 24,
} as const

/** Corner radii ("$card", "$pill"). */
export const radius = {
  key: 6,
  chip: 12,
  control: 12,
  card: 20,
  fab: 20,
  hero: 28,
  sheet: 28,
  pill: 999,
} as const

/** Border widths, read as plain numbers. */
export const borderWidth = {
  hairline: 0.5,
  ringOff: 2,
  ringOn: 7,
  avatarRing: 3,
  outline: 1.5,
} as const

/** Geometry of the shadow under floating panels; its colour is a theme role. */
export const shadowFloat = { offsetY: 8, blur: 24 } as const

/** The smallest window width of the wide web layout. */
export const WIDE_WEB_MIN = 1024

export type FontWeight = '400' | '500' | '600' | '700'

/** Size, line height, weight and letter spacing that one name selects together. */
export interface TextStyle {
  readonly size: number
  readonly lineHeight: number
  readonly weight: FontWeight
  readonly letterSpacing: number
}

const style = (
  size: number,
  lineHeight: number,
  weight: FontWeight,
  letterSpacing = 0,
): TextStyle => ({ size, lineHeight, weight, letterSpacing })

export const textStyles = {
  moneyHero: style(52, 56, '600', -1),
  moneyL: style(24, 30, '600'),
  moneyM: style(16, 22, '500'),
  moneyS: style(13, 18, '500'),
  titleL: style(30, 36, '600', -0.5),
  titleM: style(20, 26, '600'),
  titleS: style(17, 22, '600'),
  body: style(16, 24, '400'),
  bodyS: style(14, 20, '400'),
  label: style(13, 16, '500', 0.2),
  caption: style(12, 16, '400', 0.2),
  button: style(16, 20, '600'),
  key: style(24, 28, '500'),
  code: style(40, 44, '600'),
} as const
