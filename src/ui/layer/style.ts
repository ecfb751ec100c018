import { StyleSheet, type TextStyle, type ViewStyle } from 'react-native'
import { config } from '../theme/kitConfig'
import type {
  controlSize,
  FontWeight,
  TextStyle as KitTextStyle,
  radius,
  ThemeColors,
  textStyles,
} from '../theme/tokens'
import { fontFace } from './fontFace'
import type { KitTheme } from './theme'

// Components take their style as properties. The property decides the set that a "$name" is
// looked up in: "$chip" is a size for `height` and a radius for `borderRadius`.

type Token<Name> = `$${Name & string}`
type Percent = `${number}%`

export type ColorToken = Token<keyof ThemeColors | keyof typeof config.tokens.color>
export type SpaceToken = Token<keyof typeof config.tokens.space>
export type SizeToken = Token<keyof typeof controlSize>
type RadiusToken = Token<keyof typeof radius>
export type TextStyleToken = Token<keyof typeof textStyles>
/** A named text style, a numeric step ("$4") or a bare font size. */
export type TextSize = TextStyleToken | `$${number}` | number
type FamilyToken = Token<keyof typeof config.fonts>

const COLOR = {
  bg: 'backgroundColor',
  color: 'color',
  borderColor: 'borderColor',
  borderTopColor: 'borderTopColor',
  borderBottomColor: 'borderBottomColor',
  outlineColor: 'outlineColor',
} as const

const SPACE = {
  p: 'padding',
  px: 'paddingHorizontal',
  py: 'paddingVertical',
  paddingTop: 'paddingTop',
  paddingBottom: 'paddingBottom',
  paddingLeft: 'paddingLeft',
  paddingRight: 'paddingRight',
  margin: 'margin',
  marginHorizontal: 'marginHorizontal',
  marginVertical: 'marginVertical',
  marginTop: 'marginTop',
  marginBottom: 'marginBottom',
  marginLeft: 'marginLeft',
  marginRight: 'marginRight',
  gap: 'gap',
  rowGap: 'rowGap',
  columnGap: 'columnGap',
  top: 'top',
  bottom: 'bottom',
  left: 'left',
  right: 'right',
} as const

const SIZE = {
  width: 'width',
  height: 'height',
  minWidth: 'minWidth',
  minHeight: 'minHeight',
  maxW: 'maxWidth',
  maxHeight: 'maxHeight',
} as const

const RADIUS = {
  borderRadius: 'borderRadius',
  borderTopLeftRadius: 'borderTopLeftRadius',
  borderTopRightRadius: 'borderTopRightRadius',
  borderBottomLeftRadius: 'borderBottomLeftRadius',
  borderBottomRightRadius: 'borderBottomRightRadius',
} as const

const PLAIN = [
  'flex',
  'flexGrow',
  'flexShrink',
  'flexBasis',
  'flexDirection',
  'flexWrap',
  'alignItems',
  'alignSelf',
  'alignContent',
  'justifyContent',
  'position',
  'zIndex',
  'overflow',
  'opacity',
  'display',
  'aspectRatio',
  'borderWidth',
  'borderTopWidth',
  'borderBottomWidth',
  'borderStyle',
  'outlineStyle',
  'outlineWidth',
  'outlineOffset',
  'boxShadow',
  'cursor',
] as const

type Props<Names, Value> = { readonly [Name in keyof Names]?: Value | undefined }

/** The style properties of every element of the layer. */
export type StyleProps = Props<Omit<typeof COLOR, 'color'>, ColorToken> &
  Props<typeof SPACE, SpaceToken | number | Percent | 'auto'> &
  Props<typeof SIZE, SizeToken | number | Percent | 'auto'> &
  Props<typeof RADIUS, RadiusToken | number> & {
    readonly [Name in (typeof PLAIN)[number]]?: ViewStyle[Name]
  }

const TEXT = [
  'textAlign',
  'textDecorationLine',
  'textTransform',
  'lineHeight',
  'letterSpacing',
  'fontVariant',
  'userSelect',
] as const

/** What text takes beyond that: `size` selects size, line height, weight and spacing at once. */
export type TextStyleProps = StyleProps & {
  readonly color?: ColorToken | undefined
  readonly size?: TextSize | undefined
  readonly family?: FamilyToken | undefined
  readonly fontWeight?: FontWeight | undefined
} & { readonly [Name in (typeof TEXT)[number]]?: TextStyle[Name] }

type Resolve = (value: unknown, theme: KitTheme, into: Record<string, unknown>) => void

function lookUp(set: Readonly<Record<string, unknown>>, name: string, property: string): unknown {
  const value = set[name.slice(1)]
  if (value === undefined) throw new Error(`${property} knows no "${name}"`)
  return value
}

const isToken = (value: unknown): value is string =>
  typeof value === 'string' && value.startsWith('$')

const RESOLVERS = new Map<string, Resolve>()

for (const [name, target] of Object.entries(COLOR)) {
  RESOLVERS.set(name, (value, theme, into) => {
    // Never a literal colour: it would stay the same in every theme.
    into[target] = lookUp({ ...theme, ...config.tokens.color }, String(value), name)
  })
}
for (const [names, set] of [
  [SPACE, config.tokens.space],
  [SIZE, config.tokens.size],
  [RADIUS, config.tokens.radius],
] as const) {
  for (const [name, target] of Object.entries(names)) {
    RESOLVERS.set(name, (value, _theme, into) => {
      into[target] = isToken(value) ? lookUp(set, value, name) : value
    })
  }
}
for (const name of [...PLAIN, ...TEXT]) {
  RESOLVERS.set(name, (value, _theme, into) => {
    into[name] = value
  })
}

const FONT = new Set(['size', 'family', 'fontWeight'])

/** The values behind a text size; a bare number is a font size alone. */
export function textStyleOf(size: TextSize): Partial<KitTextStyle> & { readonly size: number } {
  if (typeof size === 'number') return { size }
  const named = config.textSizes[size.slice(1)]
  if (!named) throw new Error(`size knows no "${size}"`)
  return named
}

/** Font size, line height, weight and spacing of a text size. */
function fontStyle({ size, family, fontWeight }: TextStyleProps): TextStyle {
  if (size === undefined && family === undefined && fontWeight === undefined) return {}
  const named = size === undefined ? undefined : textStyleOf(size)
  const font = config.fonts[family === '$mono' ? 'mono' : 'body']
  return {
    ...fontFace(font, fontWeight ?? named?.weight ?? '400'),
    ...(named && { fontSize: named.size }),
    ...(named?.lineHeight !== undefined && { lineHeight: named.lineHeight }),
    ...(named?.letterSpacing !== undefined && { letterSpacing: named.letterSpacing }),
  }
}

const cache = new Map<string, ViewStyle>()

/**
 * The finished style of a set of style properties. Every combination is built once and kept, so
 * a length that is measured or animated belongs in `style`, not in a property.
 */
export function resolveStyle(props: TextStyleProps, theme: KitTheme): ViewStyle {
  let key: string = theme.name
  for (const name in props) key += `|${name}:${props[name as keyof TextStyleProps]}`
  const known = cache.get(key)
  if (known) return known

  const into: Record<string, unknown> = { ...fontStyle(props) }
  for (const [name, value] of Object.entries(props)) {
    if (value !== undefined) RESOLVERS.get(name)?.(value, theme, into)
  }
  const { style } = StyleSheet.create({ style: into as ViewStyle })
  cache.set(key, style)
  return style
}

/** Parts an element's properties into its finished style and everything else. */
export function splitStyle<P extends object>(
  props: P,
  theme: KitTheme,
): { own: ViewStyle; rest: Omit<P, keyof TextStyleProps> } {
  const styled: Record<string, unknown> = {}
  const rest: Record<string, unknown> = {}
  for (const [name, value] of Object.entries(props)) {
    if (RESOLVERS.has(name) || FONT.has(name)) styled[name] = value
    else rest[name] = value
  }
  return { own: resolveStyle(styled, theme), rest: rest as Omit<P, keyof TextStyleProps> }
}
