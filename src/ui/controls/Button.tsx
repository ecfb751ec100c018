import { type ReactNode, useRef } from 'react'
import type { GestureResponderEvent } from 'react-native'
import { pressA11y } from '../a11y/pressA11y'
import {
  type ColorToken,
  INNER_RING,
  Press,
  type PressProps,
  Spinner,
  type StyleProps,
} from '../layer'
import { AppText } from '../text/AppText'
import { borderWidth } from '../theme/tokens'
import { useWebDense } from '../theme/wide'

export type ButtonVariant = 'primary' | 'tonal' | 'text' | 'danger' | 'outline'
export type ButtonDensity = 'regular' | 'compact' | 'dense'

interface Look {
  readonly frame: StyleProps
  readonly pressed: StyleProps
  readonly ink: ColorToken
}

const FADE: StyleProps = { opacity: 0.85 }

const LOOKS: Readonly<Record<ButtonVariant, Look>> = {
  primary: { frame: { bg: '$brand' }, pressed: FADE, ink: '$onBrandFill' },
  tonal: { frame: { bg: '$surfaceAlt' }, pressed: FADE, ink: '$color' },
  text: { frame: { bg: '$transparent' }, pressed: { bg: '$surfaceAlt' }, ink: '$brandText' },
  danger: { frame: { bg: '$dangerFill' }, pressed: FADE, ink: '$onDangerFill' },
  outline: {
    frame: { bg: '$transparent', borderWidth: borderWidth.outline, borderColor: '$inputBorder' },
    pressed: FADE,
    ink: '$color',
  },
}

const DENSITIES: Readonly<Record<ButtonDensity, StyleProps>> = {
  regular: { minHeight: '$touch', px: '$lg' },
  compact: { minHeight: '$chip', px: '$md' },
  dense: { minHeight: '$webControl', px: '$md' },
}

export type ButtonProps = Omit<PressProps, 'children' | 'disabled' | 'opacity'> & {
  children: string
  /** Shown before the label while not busy. */
  icon?: ReactNode
  /** Shows a spinner; it blocks nothing. */
  busy?: boolean | undefined
  variant?: ButtonVariant
  density?: ButtonDensity | undefined
  disabled?: boolean | undefined
}

const isPromise = (value: unknown): value is PromiseLike<unknown> =>
  typeof value === 'object' && value !== null && 'then' in value && typeof value.then === 'function'

/** Lets an action that returns a promise start again only once that promise has settled. */
function useSingleRun(onPress: PressProps['onPress']): PressProps['onPress'] {
  const running = useRef(false)
  if (!onPress) return undefined
  return (event?: GestureResponderEvent) => {
    if (running.current) return
    const result = onPress(event)
    if (!isPromise(result)) return
    running.current = true
    const settled = () => {
      running.current = false
    }
    // The action reports its own failure; here both outcomes only free the button.
    result.then(settled, settled)
  }
}

/** The one action button: a pill that squares off under the finger. */
export function Button({
  children,
  icon,
  busy = false,
  variant = 'primary',
  density,
  onPress,
  disabled = false,
  testID,
  ...frame
}: ButtonProps) {
  const dense = useWebDense()
  const press = useSingleRun(onPress)
  const look = LOOKS[variant]
  return (
    <Press
      testID={testID}
      flexDirection="row"
      alignItems="center"
      justifyContent="center"
      gap="$sm"
      borderRadius="$pill"
      {...look.frame}
      {...DENSITIES[density ?? (dense ? 'dense' : 'regular')]}
      {...pressA11y(press, 'button', { disabled })}
      {...frame}
      opacity={disabled ? 0.4 : 1}
      // Only its label is seen, and other text may stand right beside that.
      focusStyle={variant === 'text' ? INNER_RING : undefined}
      pressStyle={{ borderRadius: '$control', ...look.pressed }}
      disabled={disabled}
      onPress={press}
    >
      {busy ? <Spinner color={look.ink} testID={testID && `${testID}-spinner`} /> : icon}
      <AppText size="$button" color={look.ink} flexShrink={1} textAlign="center">
        {children}
      </AppText>
    </Press>
  )
}
