import { pressA11y } from '../a11y/pressA11y'
import { Press } from '../layer'
import { AppText } from '../text/AppText'

/** A line of text that leads elsewhere. */
export function TextLink({
  children,
  onPress,
  testID,
}: {
  children: string
  onPress: () => unknown
  testID?: string
}) {
  return (
    <Press
      testID={testID}
      alignSelf="flex-start"
      hitSlop={8}
      pressStyle={{ opacity: 0.6 }}
      onPress={onPress}
      {...pressA11y(onPress, 'link')}
    >
      <AppText size="$bodyS" color="$brandText">
        {children}
      </AppText>
    </Press>
  )
}
