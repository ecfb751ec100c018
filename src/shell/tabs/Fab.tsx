import Plus from 'lucide-react-native/icons/plus'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { AppText } from '@/ui'
import { pressA11y } from '@/ui/a11y/pressA11y'
import { Box, Press, useTheme } from '@/ui/layer'
import { useFloatShadow } from '@/ui/layers/shadow'
import { useNavBarHeight, useTabDockHeight } from '@/ui/page/dockMetrics'
import { iconSize } from '@/ui/theme/tokens'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { FAB_BOTTOM_GAP, fabBottom } from './fabPlace'

/** The add button that floats over a tab; it rises with the status dock. */
export function Fab({
  label,
  onPress,
  testID,
}: {
  label: string
  onPress: () => void
  testID: string
}) {
  const { bottom } = useSafeAreaInsets()
  const { onBrandFill } = useTheme()
  const boxShadow = useFloatShadow('down')
  return (
    <Press
      testID={testID}
      position="absolute"
      right="$lg"
      bottom={fabBottom(bottom, useTabDockHeight(), useNavBarHeight())}
      flexDirection="row"
      alignItems="center"
      height="$fab"
      px="$lg"
      gap="$sm"
      borderRadius="$fab"
      bg="$brand"
      boxShadow={boxShadow}
      pressStyle={{ opacity: 0.85 }}
      onPress={onPress}
      {...pressA11y(onPress, 'button', { label })}
    >
      <Plus size={iconSize.nav} color={onBrandFill} />
      <AppText size="$button" color="$onBrandFill">
        {label}
      </AppText>
    </Press>
  )
}

/** Ends the list under an add button, so that its last row can scroll clear of it. */
export function FabSpacer() {
  const wide = useWideWeb()
  if (wide) return null
  return <Box testID="fab-spacer" height="$fab" marginBottom={FAB_BOTTOM_GAP} />
}
