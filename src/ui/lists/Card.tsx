import { Box, type BoxProps, type StyleProps, Theme } from '../layer'

export type CardTone = 'surface' | 'alt' | 'hero'

const TONES: Readonly<Record<CardTone, StyleProps>> = {
  surface: { bg: '$surface', borderRadius: '$card', p: '$lg' },
  alt: { bg: '$surfaceAlt', borderRadius: '$card', p: '$lg' },
  hero: { bg: '$background', borderRadius: '$hero', p: '$xl' },
}

type CardProps = BoxProps & { tone?: CardTone }

/** The rounded container that groups the content of a screen section. */
export function Card({ tone = 'surface', ...frame }: CardProps) {
  const card = <Box {...TONES[tone]} {...frame} />
  return tone === 'hero' ? <Theme name="hero">{card}</Theme> : card
}
