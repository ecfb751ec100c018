import { useEffect, useRef } from 'react'
import { useWindowDimensions, type View } from 'react-native'
import { A11Y_HIDDEN, focusForReader } from '../a11y/a11y'
import { Button } from '../controls/Button'
import { Box, Row, Scroll } from '../layer'
import { AppText } from '../text/AppText'
import { config } from '../theme/kitConfig'
import {
  type ConfirmButton,
  type ConfirmRequest,
  defaultButtonA11yLabel,
  dismissal,
} from './confirmStore'
import { ModalLayer } from './ModalLayer'
import { SheetSurface } from './SheetSurface'

/** The layer has to stand before a screen reader can be led into it. */
const FOCUS_DELAY_MS = 300
const MAX_WIDTH = 480

/** The dialog of one question; `onPress` gets the chosen button, or nothing for a plain close. */
export function ConfirmSheet({
  testID,
  title,
  message,
  buttons,
  cancelable,
  onPress,
}: ConfirmRequest & { onPress: (button?: ConfirmButton) => void }) {
  const { height } = useWindowDimensions()
  const way = dismissal(buttons, cancelable)
  const cancelIndex = way.kind === 'button' ? way.index : null
  const close =
    way.kind === 'none'
      ? undefined
      : () => onPress(way.kind === 'button' ? buttons[way.index] : undefined)

  // The cancel button reads out the whole question, so the question itself is not read again.
  const spoken = cancelIndex !== null
  return (
    <ModalLayer
      label={title}
      onClose={close}
      scrimTestID={`${testID}-scrim`}
      style={{ justifyContent: 'center', alignItems: 'center', padding: config.tokens.space.lg }}
    >
      {/* The panel is made to stand on the screen's edge; here it floats and wants a lower edge. */}
      <Box
        width="100%"
        maxW={MAX_WIDTH}
        borderTopLeftRadius="$sheet"
        borderTopRightRadius="$sheet"
        borderBottomLeftRadius="$card"
        borderBottomRightRadius="$card"
        overflow="hidden"
      >
        <SheetSurface
          testID={testID}
          title={title}
          onClose={close}
          bottomInset={false}
          maxHeight={height - 2 * config.tokens.space.lg}
          headerA11yHidden={spoken}
        >
          {/* With large text a question can be taller than the screen. */}
          <Scroll flexGrow={0} flexShrink={1}>
            <Box gap="$lg" px="$lg" paddingBottom="$lg">
              {message && (
                <AppText
                  testID={`${testID}-message`}
                  color="$textSecondary"
                  {...(spoken && A11Y_HIDDEN)}
                >
                  {message}
                </AppText>
              )}
              <Answers {...{ testID, title, message, buttons, cancelIndex, onPress }} />
            </Box>
          </Scroll>
        </SheetSurface>
      </Box>
    </ModalLayer>
  )
}

/** The buttons. They stand once the layer shows, and lead a screen reader to the one that speaks. */
function Answers({
  testID,
  title,
  message,
  buttons,
  cancelIndex,
  onPress,
}: Pick<ConfirmRequest, 'testID' | 'title' | 'message' | 'buttons'> & {
  cancelIndex: number | null
  onPress: (button: ConfirmButton) => void
}) {
  const cancelButton = useRef<View>(null)
  useEffect(() => {
    if (cancelIndex !== null) focusForReader(cancelButton, FOCUS_DELAY_MS)
  }, [cancelIndex])
  return (
    <Row flexWrap="wrap" justifyContent="flex-end" gap="$sm">
      {buttons.map((button, index) => (
        <Button
          // The place is the identity: a newer question changes the buttons where they are.
          // biome-ignore lint/suspicious/noArrayIndexKey: see above
          key={index}
          testID={`${testID}-button-${index}`}
          variant={button.tone}
          // Returns nothing: a promise would hold back the button that the action's own
          // follow-up question draws in this place.
          onPress={() => {
            onPress(button)
          }}
          {...(index === cancelIndex && {
            ref: cancelButton,
            'aria-label': defaultButtonA11yLabel(button.text, title, message),
          })}
        >
          {button.text}
        </Button>
      ))}
    </Row>
  )
}
