import type { LucideIcon } from 'lucide-react-native'
import { pressA11y } from '../a11y/pressA11y'
import { Press, useTheme } from '../layer'
import { iconSize } from '../theme/tokens'

/** A round button with an icon, as headers have them; the label is only read out. */
export function RoundButton({
  icon: Icon,
  label,
  onPress,
  testID,
  size = '$chip',
  reachable = true,
}: {
  icon: LucideIcon
  label: string
  onPress: () => unknown
  testID?: string | undefined
  size?: '$chip' | '$webControl'
  /** Whether the Tab key stops at it. */
  reachable?: boolean
}) {
  const { color } = useTheme()
  return (
    <Press
      testID={testID}
      width={size}
      height={size}
      borderRadius="$pill"
      bg="$surfaceAlt"
      alignItems="center"
      justifyContent="center"
      pressStyle={{ opacity: 0.85 }}
      hitSlop={4}
      onPress={onPress}
      tabIndex={reachable ? 0 : -1}
      {...pressA11y(onPress, 'button', { label })}
    >
      <Icon size={iconSize.md} color={color} />
    </Press>
  )
}
