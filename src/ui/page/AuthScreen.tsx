import { type ReactNode, useRef } from 'react'
import { type ScrollView, TextInput, type View } from 'react-native'
import { Box, Scroll, type StyleProps } from '../layer'
import { AppText } from '../text/AppText'
import { config } from '../theme/kitConfig'
import { useWideWeb } from '../theme/useWideWeb'
import { WebDense } from '../theme/wide'
import { useKeyboardInset } from './keyboard'
import { revealScrollY } from './keyboardFrame'

/** Keeps the field with focus above the keyboard that has just pushed the page up. */
function useFieldReveal(keyboardInset: number) {
  const scroll = useRef<ScrollView>(null)
  const column = useRef<View>(null)
  const scrollY = useRef(0)

  function reveal(visibleHeight: number) {
    if (keyboardInset <= 0 || !column.current) return
    TextInput.State.currentlyFocusedInput()?.measureLayout(
      column.current,
      (_left, top, _width, height) => {
        const y = revealScrollY(scrollY.current, visibleHeight, top, height, config.tokens.space.lg)
        if (y !== null) scroll.current?.scrollTo({ y, animated: true })
      },
    )
  }

  return { scroll, column, scrollY, reveal }
}

/** In an empty window the page stands as a card of its own. */
const CARD = {
  marginVertical: '$xxxxl',
  borderRadius: '$sheet',
  overflow: 'hidden',
  bg: '$surface',
} as const satisfies StyleProps

/** The page frame of sign-in, of the gates before the app, and of pages that stand alone. */
export function AuthScreen({
  title,
  subtitle,
  testID,
  children,
}: {
  title: string
  subtitle?: string | undefined
  testID?: string
  children?: ReactNode
}) {
  const wide = useWideWeb()
  const inset = useKeyboardInset()
  const { scroll, column, scrollY, reveal } = useFieldReveal(inset)

  return (
    <Box flex={1} testID={testID && `${testID}-keyboard`} style={{ paddingBottom: inset }}>
      <Scroll
        ref={scroll}
        testID={testID && `${testID}-scroll`}
        bg="$background"
        contentContainerStyle={[
          { alignItems: 'center' },
          wide && { flexGrow: 1, justifyContent: 'center' },
        ]}
        scrollEventThrottle={16}
        onScroll={(event) => {
          scrollY.current = event.nativeEvent.contentOffset.y
        }}
        onLayout={(event) => reveal(event.nativeEvent.layout.height)}
      >
        <Box ref={column} testID={testID} width="100%" maxW="$formMax" {...(wide && CARD)}>
          <AuthHeader title={title} subtitle={subtitle} />
          <WebDense on={false}>
            <Box p="$lg" gap="$lg">
              {children}
            </Box>
          </WebDense>
        </Box>
      </Scroll>
    </Box>
  )
}

/** The brand-coloured head of such a page. */
function AuthHeader({ title, subtitle }: { title: string; subtitle?: string | undefined }) {
  return (
    <Box bg="$brand" px="$lg" paddingTop="$xxxl" paddingBottom="$xxl" gap="$xs">
      <AppText family="$heading" size="$titleL" color="$onBrandFill" role="heading" aria-level={1}>
        {title}
      </AppText>
      {subtitle ? <AppText color="$onBrandFill">{subtitle}</AppText> : null}
    </Box>
  )
}
