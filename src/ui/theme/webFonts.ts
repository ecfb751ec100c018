import type { FontWeight } from './tokens'

/** The browser's family for text. */
export const WEB_TEXT_FAMILY = 'Kavro Grotesk'

/** The browser's family for amounts, with figures of equal width. */
export const WEB_MONEY_FAMILY = 'Kavro Grotesk Tabular'

/** What the browser draws until the fonts arrive, and for letters that they lack. */
const WEB_FONT_FALLBACK = '-apple-system, "Segoe UI", Roboto, sans-serif'

interface WebFontFace {
  readonly family: string
  readonly weight: FontWeight
  readonly src: string
}

const FILE_PARTS = [
  ['400', '400Regular'],
  ['500', '500Medium'],
  ['600', '600SemiBold'],
] as const

export const WEB_FONT_FACES: readonly WebFontFace[] = FILE_PARTS.flatMap(([weight, part]) => [
  { family: WEB_TEXT_FAMILY, weight, src: `/fonts/SpaceGrotesk_${part}_Text.ttf` },
  { family: WEB_MONEY_FAMILY, weight, src: `/fonts/SpaceGrotesk_${part}_Tabular.ttf` },
])

/** The style sheet text that makes the faces known to the browser. */
export function webFontFaceCss(faces: readonly WebFontFace[] = WEB_FONT_FACES): string {
  return faces
    .map(
      ({ family, weight, src }) =>
        `@font-face{font-family:"${family}";font-style:normal;font-weight:${weight};` +
        `font-display:swap;src:url("${src}") format("truetype")}`,
    )
    .join('')
}

/** A family as style sheets write it: its name in quotes, then the fallback list. */
export function webFamily(name: string): string {
  return `"${name}", ${WEB_FONT_FALLBACK}`
}
