import type { ReactNode, Ref } from 'react'
import type { View } from 'react-native'
import { pressA11y } from '../a11y/pressA11y'
import { Box, Press, type StyleProps } from '../layer'
import { AppText } from '../text/AppText'
import { useWebDense } from '../theme/wide'

/** The row of a settings or detail list. */
export function ListRow({
  title,
  subtitle,
  subtitleLines = 1,
  children,
  right,
  onPress,
  testID,
  frame,
  ref,
}: {
  title: string
  subtitle?: string | undefined
  subtitleLines?: number
  children?: ReactNode
  right?: ReactNode
  onPress?: (() => unknown) | undefined
  testID?: string | undefined
  frame?: StyleProps
  ref?: Ref<View>
}) {
  const dense = useWebDense()
  return (
    <Press
      ref={ref}
      testID={testID}
      flexDirection="row"
      justifyContent="space-between"
      alignItems="flex-start"
      gap="$md"
      py={dense ? '$sm' : '$md'}
      minHeight={dense ? '$chip' : '$touch'}
      pressStyle={{ opacity: 0.6 }}
      onPress={onPress}
      {...frame}
      {...pressA11y(onPress)}
    >
      <Box flex={1} gap="$xs">
        <AppText size={dense ? '$bodyS' : '$body'} numberOfLines={1}>
          {title}
        </AppText>
        {subtitle && (
          <AppText
            size={dense ? '$caption' : '$bodyS'}
            color="$textSecondary"
            numberOfLines={subtitleLines}
          >
            {subtitle}
          </AppText>
        )}
        {children}
      </Box>
      {right}
    </Press>
  )
}
