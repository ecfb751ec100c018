import { Stack } from 'expo-router/stack'
import ChevronLeft from 'lucide-react-native/icons/chevron-left'
import X from 'lucide-react-native/icons/x'
import type { ComponentProps } from 'react'
import { Platform } from 'react-native'
import { useTranslation } from '@/i18n'
import { RoundButton } from '@/ui/controls/RoundButton'
import { Box, Row } from '@/ui/layer'
import { useEscapeLayer } from '@/ui/page/escapeLayer'
import { SafeBottom } from '@/ui/page/SafeBottom'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { edgeHeaderStyle, useWideFrame } from '@/ui/theme/wide'
import { useCloseScreen } from '../navigation/useCloseScreen'

// Screens that cover the tabs. In the browser the navigator draws their close or back control; on
// the phone each screen draws its own.

/** Whether the navigator draws the control; a screen draws one of its own when this is false. */
export const overlayHeaderShown = Platform.OS === 'web'

export type OverlayVariant = 'close' | 'back'

const LOOKS = {
  close: { icon: X, side: 'flex-end', label: 'common.close' },
  back: { icon: ChevronLeft, side: 'flex-start', label: 'common.back' },
} as const

/** The bar with the one control of an overlay screen; the Escape key does the same. */
export function OverlayScreenHeader({ variant }: { variant: OverlayVariant }) {
  const { t } = useTranslation()
  const { edge } = useWideFrame()
  const { icon, side, label } = LOOKS[variant]
  const close = useCloseScreen()
  useEscapeLayer(close, true)
  return (
    <Box style={edge && edgeHeaderStyle(edge)}>
      <Row testID="overlay-header" bg="$background" px="$lg" paddingTop="$lg" justifyContent={side}>
        <RoundButton
          testID={`overlay-header-${variant}`}
          icon={icon}
          label={t(label)}
          onPress={close}
        />
      </Row>
    </Box>
  )
}

type StackOptions = Exclude<ComponentProps<typeof Stack>['screenOptions'], undefined>

/** The stack options of an overlay route. */
function overlayScreenOptions(variant: OverlayVariant = 'close') {
  return {
    headerShown: overlayHeaderShown,
    header: () => <OverlayScreenHeader variant={variant} />,
  } satisfies StackOptions
}

/** The same for a list; in the wide layout the side navigation leads away from it. */
function overlayListOptions(wide: boolean) {
  return {
    ...overlayScreenOptions('back'),
    headerShown: overlayHeaderShown && !wide,
  } satisfies StackOptions
}

/** One group of overlay routes. */
const OverlayStack = (props: ComponentProps<typeof Stack>) => (
  <SafeBottom>
    <Stack {...props} />
  </SafeBottom>
)

/** The sign-in pages: each draws its own header. */
export function AuthLayout() {
  return <OverlayStack screenOptions={{ headerShown: false }} />
}

export function AccountLayout() {
  return <OverlayStack screenOptions={overlayScreenOptions()} />
}

export function CategoryLayout() {
  return (
    <OverlayStack screenOptions={overlayScreenOptions()}>
      <Stack.Screen name="index" options={overlayListOptions(useWideWeb())} />
    </OverlayStack>
  )
}

export function RecurringLayout() {
  return (
    <OverlayStack screenOptions={overlayScreenOptions()}>
      <Stack.Screen name="index" options={overlayListOptions(useWideWeb())} />
    </OverlayStack>
  )
}

export function TransactionLayout() {
  return <OverlayStack screenOptions={overlayScreenOptions()} />
}

export function SpaceLayout() {
  const child = overlayScreenOptions()
  return (
    <OverlayStack screenOptions={{ headerShown: false }}>
      <Stack.Screen name="index" options={overlayScreenOptions('back')} />
      <Stack.Screen name="contribute" options={child} />
      <Stack.Screen name="contribution/[id]" options={child} />
    </OverlayStack>
  )
}
