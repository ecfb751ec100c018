import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react'
import {
  ActivityIndicator,
  type GestureResponderEvent,
  type Insets,
  Pressable,
  type PressableProps,
  ScrollView,
  type ScrollViewProps,
  type StyleProp,
  Text,
  TextInput,
  type TextInputProps,
  type TextProps,
  View,
  type ViewProps,
  type ViewStyle,
} from 'react-native'
import { ScrollAround } from './inSight'
import { heldStyle, isKeyboardFocus, keyPress, TouchArea } from './pressTraits'
import { unlessStray } from './strayPress'
import {
  type ColorToken,
  resolveStyle,
  type StyleProps,
  splitStyle,
  type TextStyleProps,
  textStyleOf,
} from './style'
import { useTheme } from './theme'

export type BoxProps = Omit<ViewProps, keyof StyleProps> & StyleProps & { ref?: Ref<View> }

/** A plain container; its content runs downwards. */
export function Box({ style, ...props }: BoxProps) {
  const { own, rest } = splitStyle(props, useTheme())
  return <View {...rest} style={[own, style]} />
}

/** A container whose content runs from left to right. */
export function Row(props: BoxProps) {
  return <Box flexDirection="row" {...props} />
}

export type TxtProps = Omit<TextProps, keyof TextStyleProps> & TextStyleProps & { ref?: Ref<Text> }

/** Bare text: what it isn't given it takes from the text around it. */
export function Txt({ style, ...props }: TxtProps) {
  const { own, rest } = splitStyle(props, useTheme())
  return <Text {...rest} style={[own, style]} />
}

export type ScrollProps = Omit<ScrollViewProps, keyof StyleProps> &
  StyleProps & { ref?: Ref<ScrollView> }

/** A scroll view. While the keyboard shows, a tap on a control acts and a tap beside it closes it. */
export function Scroll({ style, ref, ...props }: ScrollProps) {
  const { own, rest } = splitStyle(props, useTheme())
  const scroll = useRef<ScrollView>(null)
  useImperativeHandle<ScrollView | null, ScrollView | null>(ref, () => scroll.current)
  return (
    <ScrollAround value={scroll}>
      <ScrollView keyboardShouldPersistTaps="handled" {...rest} ref={scroll} style={[own, style]} />
    </ScrollAround>
  )
}

export type InputProps = Omit<TextInputProps, keyof TextStyleProps> &
  TextStyleProps & { ref?: Ref<TextInput> }

/** A bare text input. Its text has no line height: both phones would set it off centre. */
export function Input({ style, size = '$body', ...props }: InputProps) {
  const { size: fontSize, weight: fontWeight, letterSpacing } = textStyleOf(size)
  const font = { size: fontSize, fontWeight, letterSpacing }
  const { own, rest } = splitStyle({ ...font, ...props }, useTheme())
  return <TextInput {...rest} style={[own, style]} />
}

export type PressProps = Omit<
  PressableProps,
  keyof StyleProps | 'style' | 'children' | 'hitSlop' | 'onPress'
> &
  StyleProps & {
    onPress?: ((event?: GestureResponderEvent) => unknown) | undefined
    /** Replaces parts of the style while a finger or the mouse button is down. */
    pressStyle?: StyleProps | undefined
    /** Replaces parts of the style under the mouse. */
    hoverStyle?: StyleProps | undefined
    /** The look under keyboard focus, by default a ring around the element. */
    focusStyle?: StyleProps | undefined
    hitSlop?: number | Insets | undefined
    style?: StyleProp<ViewStyle>
    children?: ReactNode
    ref?: Ref<View>
  }

const RING: StyleProps = {
  outlineColor: '$brand',
  outlineStyle: 'solid',
  outlineWidth: 2,
  outlineOffset: 2,
}

/** The same inside the element's edge, for what something around it cuts off or stands close to. */
export const INNER_RING: StyleProps = { ...RING, outlineOffset: -2 }

/** An element that can be pressed; without a handler it is a plain container with no role. */
export function Press({
  onPress,
  pressStyle,
  hoverStyle,
  focusStyle = RING,
  hitSlop,
  style,
  children,
  ref,
  ...props
}: PressProps) {
  const theme = useTheme()
  const [ringed, setRinged] = useState(false)
  const [hovered, setHovered] = useState(false)
  const { own, rest } = splitStyle(props, theme)

  if (!onPress) {
    const {
      role: _role,
      accessibilityRole: _accessibilityRole,
      disabled: _disabled,
      ...plain
    } = rest
    return (
      <View {...plain} ref={ref} style={[own, style]}>
        {children}
      </View>
    )
  }
  return (
    <Pressable
      {...(!rest.disabled && keyPress(rest.role ?? rest.accessibilityRole, onPress))}
      {...rest}
      ref={ref}
      hitSlop={hitSlop}
      onPress={unlessStray(onPress)}
      onFocus={(event) => {
        setRinged(isKeyboardFocus(event))
        rest.onFocus?.(event)
      }}
      onBlur={(event) => {
        setRinged(false)
        rest.onBlur?.(event)
      }}
      onHoverIn={hoverStyle && (() => setHovered(true))}
      onHoverOut={hoverStyle && (() => setHovered(false))}
      style={({ pressed }) => [
        heldStyle(),
        own,
        style,
        hovered && hoverStyle && resolveStyle(hoverStyle, theme),
        ringed && resolveStyle(focusStyle, theme),
        pressed && pressStyle && resolveStyle(pressStyle, theme),
      ]}
    >
      {children}
      {hitSlop === undefined ? null : <TouchArea slop={hitSlop} />}
    </Pressable>
  )
}

/** The turning wheel of something that takes a moment; screen readers pass it over. */
export function Spinner({
  color = '$brandText',
  size = 'small',
  testID,
}: {
  color?: ColorToken
  size?: 'small' | 'large'
  testID?: string
}) {
  const theme = useTheme()
  return (
    <ActivityIndicator
      testID={testID}
      size={size}
      color={resolveStyle({ bg: color }, theme).backgroundColor}
      aria-hidden
    />
  )
}
