import type { ReactNode, Ref } from 'react'
import type { View } from 'react-native'
import { pressA11y } from '../a11y/pressA11y'
import { Box, Press, type StyleProps } from '../layer'
import { AppText } from '../text/AppText'
import { useRowStacked } from '../theme/useRowStacked'
import { useWebDense } from '../theme/wide'

/** Keeps icons on the line. */
const BESIDE_SMALL = { flexGrow: 1, flexShrink: 1, flexBasis: '60%' } as const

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
  // In large text an amount goes below where it would else leave no room for the name.
  const largeText = useRowStacked()
  const lines = largeText ? 2 : 1
  return (
    <Press
      ref={ref}
      testID={testID}
      flexDirection="row"
      justifyContent="space-between"
      alignItems="flex-start"
      gap="$md"
      flexWrap={largeText ? 'wrap' : undefined}
      py={dense ? '$sm' : '$md'}
      minHeight={dense ? '$chip' : '$touch'}
      pressStyle={{ opacity: 0.6 }}
      onPress={onPress}
      {...frame}
      {...pressA11y(onPress)}
    >
      <Box gap="$xs" {...(largeText ? BESIDE_SMALL : { flex: 1 })}>
        <AppText size={dense ? '$bodyS' : '$body'} numberOfLines={lines}>
          {title}
        </AppText>
        {subtitle && (
          <AppText
            size={dense ? '$caption' : '$bodyS'}
            color="$textSecondary"
            numberOfLines={Math.max(subtitleLines, lines)}
          >
            {subtitle}
          </AppText>
        )}
        {children}
      </Box>
      {largeText && right ? (
        <Box marginLeft="auto" maxW="100%">
          {right}
        </Box>
      ) : (
        right
      )}
    </Press>
  )
}
