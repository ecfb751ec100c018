import Check from 'lucide-react-native/icons/check'
import type { ReactNode } from 'react'
import { pressA11y } from '../a11y/pressA11y'
import { Box, INNER_RING, Press, type PressProps, useTheme } from '../layer'
import { AppText } from '../text/AppText'
import { borderWidth, iconSize } from '../theme/tokens'

export type ChipSize = 'sm' | 'md'

type ChipProps = Omit<PressProps, 'children' | 'disabled'> & {
  label: string
  /** A second line under the label; the chip may then grow to the width of its container. */
  hint?: string | undefined
  icon?: ReactNode
  selected?: boolean
  /** One of several in a `ChoiceGroup`, instead of a switch of its own. */
  choice?: boolean
  size?: ChipSize
  disabled?: boolean
}

/** A small pill for one of several choices; the caller decides which one is selected. */
export function Chip({
  label,
  hint,
  icon,
  selected = false,
  choice = false,
  size = 'sm',
  disabled = false,
  onPress,
  testID,
  ...frame
}: ChipProps) {
  const { color } = useTheme()
  return (
    <Press
      testID={testID}
      flexDirection="row"
      alignItems="center"
      justifyContent="center"
      minHeight="$chip"
      px={size === 'md' ? '$lg' : '$md'}
      gap={selected ? '$xs' : 0}
      maxW={hint ? '100%' : undefined}
      borderRadius="$chip"
      borderWidth={borderWidth.hairline}
      borderColor={selected ? '$transparent' : '$inputBorder'}
      bg={selected ? '$brandTint' : '$transparent'}
      // A strip that scrolls cuts off what lies around its chips.
      focusStyle={INNER_RING}
      pressStyle={selected ? undefined : { opacity: 0.6 }}
      opacity={disabled ? 0.4 : 1}
      disabled={disabled}
      onPress={onPress}
      {...(choice
        ? pressA11y(onPress, 'radio', { checked: selected, disabled })
        : pressA11y(onPress, 'button', { pressed: selected, disabled }))}
      accessibilityState={{ selected, disabled }}
      {...frame}
    >
      <Box testID={testID && `${testID}-check`}>
        {selected && <Check size={iconSize.md} color={color} />}
      </Box>
      {icon && (
        <Box flexShrink={0} marginRight={selected ? 0 : '$xs'}>
          {icon}
        </Box>
      )}
      {hint ? (
        <Box py="$xs" flexShrink={1}>
          <AppText size="$label">{label}</AppText>
          <AppText
            size="$caption"
            color="$textSecondary"
            numberOfLines={1}
            testID={testID && `${testID}-hint`}
          >
            {hint}
          </AppText>
        </Box>
      ) : (
        <AppText size="$label" flexShrink={1}>
          {label}
        </AppText>
      )}
    </Press>
  )
}
