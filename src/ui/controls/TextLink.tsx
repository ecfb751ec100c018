import { pressA11y } from '../a11y/pressA11y'
import { Press } from '../layer'
import { AppText } from '../text/AppText'

/** A line of text that leads elsewhere. */
export function TextLink({
  children,
  onPress,
  disabled = false,
  testID,
}: {
  children: string
  onPress: () => unknown
  disabled?: boolean
  testID?: string
}) {
  return (
    <Press
      testID={testID}
      alignSelf="flex-start"
      hitSlop={8}
      opacity={disabled ? 0.4 : 1}
      pressStyle={{ opacity: 0.6 }}
      disabled={disabled}
      onPress={onPress}
      {...pressA11y(onPress, 'link', { disabled })}
    >
      <AppText size="$bodyS" color="$brandText">
        {children}
      </AppText>
    </Press>
  )
}
