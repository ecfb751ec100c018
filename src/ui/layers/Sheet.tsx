import type { ReactNode } from 'react'
import { useWindowDimensions } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { Box, Scroll } from '../layer'
import { useFieldReveal } from '../page/fieldReveal'
import { useKeyboardInset } from '../page/keyboard'
import { useWideWeb } from '../theme/useWideWeb'
import { useSheetColumn, WebDense } from '../theme/wide'
import { ModalLayer } from './ModalLayer'
import { SlideIn } from './motion'
import { SheetFooter, SheetSurface } from './SheetSurface'

const MIN_HEIGHT = 160

/** What a footer leaves of the body on the lowest screens: room for one field with its label. */
const BODY_MIN_HEIGHT = 88

/** The height from which on a sheet scrolls inside. */
function sheetMaxHeight(windowHeight: number, keyboardInset: number): number {
  return Math.max(MIN_HEIGHT, Math.round(windowHeight * 0.9) - keyboardInset)
}

/** The modal sheet for a short task over the current screen; open for as long as it is mounted. */
export function Sheet({
  title,
  onClose,
  children,
  footer,
  hidden,
  testID,
}: {
  title: string
  onClose: () => void
  children: ReactNode
  /** Buttons that stay in sight below the body, however long that is. */
  footer?: ReactNode
  /** Set while the user is on a screen that the sheet has led to. */
  hidden?: boolean
  testID?: string | undefined
}) {
  const { height } = useWindowDimensions()
  const keyboard = useKeyboardInset()
  const reveal = useFieldReveal(keyboard)
  const { left, right } = useSafeAreaInsets()
  const { column, offset } = useSheetColumn()
  const wide = useWideWeb()
  return (
    <ModalLayer
      label={title}
      onClose={onClose}
      hidden={hidden}
      scrimTestID={testID && `${testID}-backdrop`}
      style={{
        justifyContent: 'flex-end',
        paddingBottom: keyboard,
        paddingLeft: offset + left,
        paddingRight: right,
      }}
    >
      {/* Beside the panel a tap still reaches what closes the sheet. */}
      <SlideIn style={{ pointerEvents: 'box-none' }}>
        <SheetSurface
          testID={testID}
          title={title}
          onClose={onClose}
          maxHeight={sheetMaxHeight(height, keyboard)}
          column={column}
        >
          <WebDense on={wide}>
            <Scroll
              testID={testID && `${testID}-scroll`}
              flexGrow={0}
              flexShrink={1}
              minHeight={footer ? BODY_MIN_HEIGHT : undefined}
              {...reveal.scroll}
            >
              <Box ref={reveal.content}>{children}</Box>
            </Scroll>
            {footer && <SheetFooter>{footer}</SheetFooter>}
          </WebDense>
        </SheetSurface>
      </SlideIn>
    </ModalLayer>
  )
}
