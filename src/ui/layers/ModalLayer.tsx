import type { ComponentProps, ReactNode } from 'react'
import { Modal, type StyleProp, type ViewStyle } from 'react-native'
import { Box, Theme, unlessStray } from '../layer'
import { useLayerTurn } from './layerTurn'
import { useModalKeyboard } from './modalKeyboard'
import { useBrowserLayer } from './useBrowserLayer'
import { useTap } from './useTap'

/** All that the app itself turns to; by default an iPhone shows modals upright alone. */
const ORIENTATIONS: ComponentProps<typeof Modal>['supportedOrientations'] = [
  'portrait',
  'portrait-upside-down',
  'landscape',
]

/**
 * A layer over the whole screen that dims what lies under it. The dimming is a sibling of the
 * content, so a tap on a panel can never close it.
 */
export function ModalLayer({
  label,
  onClose,
  scrimTestID,
  style,
  hidden = false,
  children,
}: {
  /** What a screen reader calls the layer. */
  label: string
  /** Answers a tap beside the content, the system's back action and the Escape key. */
  onClose: (() => void) | undefined
  scrimTestID: string | undefined
  style: StyleProp<ViewStyle>
  /** Keeps the layer for later, while another screen lies over its own. */
  hidden?: boolean | undefined
  children: ReactNode
}) {
  useBrowserLayer(onClose, !hidden)
  const { visible, onDismiss } = useLayerTurn(!hidden)
  useModalKeyboard(visible)
  const tap = useTap(
    onClose &&
      unlessStray((event) => {
        // Browsers make a click of a touch, which would fall on what the layer leaves free.
        event.preventDefault()
        onClose()
      }),
  )
  return (
    <Modal
      visible={visible}
      onDismiss={onDismiss}
      transparent
      animationType="fade"
      statusBarTranslucent
      navigationBarTranslucent
      supportedOrientations={ORIENTATIONS}
      onRequestClose={onClose}
      aria-label={label}
    >
      {/* What opened it may stand on a card with colours of its own. */}
      <Theme name="page">
        {/* On its way out it shows what it held, and takes no touch. */}
        <Box flex={1} collapsable={false} style={[style, !visible && { pointerEvents: 'none' }]}>
          {/* Not a button: the keyboard and screen readers have the close button for this. */}
          <Box
            testID={scrimTestID}
            position="absolute"
            top={0}
            right={0}
            bottom={0}
            left={0}
            bg="$scrim"
            {...tap}
          />
          {children}
        </Box>
      </Theme>
    </Modal>
  )
}
