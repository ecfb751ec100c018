import type { ButtonDensity } from '@/ui/controls/Button'
import type { StyleProps, TextStyleToken } from '@/ui/layer'

/** The sizes of the home tab's hero, which its placeholder copies. */
type HomeHeroShape = {
  frame: StyleProps
  eyebrow: TextStyleToken
  title: TextStyleToken
  pace: TextStyleToken
  free: TextStyleToken
  buttonDensity: ButtonDensity
  button: '$touch' | '$webControl'
}

const PHONE: HomeHeroShape = {
  frame: { gap: '$sm' },
  eyebrow: '$label',
  title: '$titleL',
  pace: '$moneyHero',
  free: '$bodyS',
  buttonDensity: 'regular',
  button: '$touch',
}

/** One tile of several in a row. */
const TILE: HomeHeroShape = {
  frame: {
    borderRadius: '$control',
    p: '$md',
    gap: '$xs',
    flexGrow: 1,
    flexShrink: 1,
    minWidth: 0,
  },
  eyebrow: '$caption',
  title: '$titleS',
  pace: '$moneyHero',
  free: '$bodyS',
  buttonDensity: 'dense',
  button: '$webControl',
}

export const homeHeroShape = (tile: boolean): HomeHeroShape => (tile ? TILE : PHONE)
