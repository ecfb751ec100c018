import type { ReactNode } from 'react'
import { ScrollView, useWindowDimensions } from 'react-native'
import { useKeyboardInset } from './keyboard'
import { ModalLayer } from './ModalLayer'
import { SheetSurface } from './SheetSurface'
import { KEYBOARD_TAPS } from './scroll'
import { useWideWeb } from './useWideWeb'
import { useSheetColumn, WebDense } from './wide'

const MIN_HEIGHT = 160

/** The height from which on a sheet scrolls inside. */
export function sheetMaxHeight(windowHeight: number, keyboardInset: number): number {
  return Math.max(MIN_HEIGHT, Math.round(windowHeight * 0.9) - keyboardInset)
}

/** The modal sheet for a short task over the current screen; open for as long as it is mounted. */
export function Sheet({
  title,
  onClose,
  children,
  testID,
}: {
  title: string
  onClose: () => void
  children: ReactNode
  testID?: string
}) {
  const { height } = useWindowDimensions()
  const keyboard = useKeyboardInset()
  const { column, offset } = useSheetColumn()
  const wide = useWideWeb()
  return (
    <ModalLayer
      animation="slide"
      label={title}
      onClose={onClose}
      scrimTestID={testID && `${testID}-backdrop`}
      style={{ justifyContent: 'flex-end', paddingBottom: keyboard, paddingLeft: offset }}
    >
      <SheetSurface
        testID={testID}
        title={title}
        onClose={onClose}
        maxHeight={sheetMaxHeight(height, keyboard)}
        column={column}
      >
        <ScrollView
          {...KEYBOARD_TAPS}
          testID={testID && `${testID}-scroll`}
          style={{ flexGrow: 0, flexShrink: 1 }}
        >
          <WebDense on={wide}>{children}</WebDense>
        </ScrollView>
      </SheetSurface>
    </ModalLayer>
  )
}
