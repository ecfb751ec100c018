import { useRef, useState } from 'react'
import { SectionList, type SectionListProps } from 'react-native'
import { ScrollAround, useTheme } from '../layer'
import { config } from '../theme/kitConfig'
import { useAppColorScheme } from '../theme/themePreference'
import { useWideWeb } from '../theme/useWideWeb'
import { webStyle } from '../theme/webStyle'
import { WIDE_GUTTER } from '../theme/wide'
import { useNavBarHeight } from './dockMetrics'
import { useKeyboardMargin } from './keyboard'
import { useClearOfDock } from './scroll'
import { useSyncRefreshControl } from './useSyncRefreshControl'

const { space, size } = config.tokens

/** The scroll view of a tab with a long list under headings: it draws only the rows near the screen. */
export function LongTabScroll<Row extends { id: string }, Section>(
  props: SectionListProps<Row, Section>,
) {
  const { background } = useTheme()
  const wide = useWideWeb()
  const colorScheme = useAppColorScheme()
  const marginBottom = useKeyboardMargin(useNavBarHeight())
  const clearOfDock = useClearOfDock()
  const list = useRef<SectionList<Row, Section>>(null)
  const [around] = useState(() => ({
    get current() {
      return list.current?.getScrollResponder() ?? null
    },
  }))
  return (
    <ScrollAround value={around}>
      <SectionList
        ref={list}
        keyExtractor={({ id }) => id}
        stickySectionHeadersEnabled={false}
        keyboardShouldPersistTaps="handled"
        automaticallyAdjustKeyboardInsets
        // What else the tab holds fills most of a phone's screen; more rows follow at once.
        initialNumToRender={wide ? 16 : 6}
        windowSize={11}
        maxToRenderPerBatch={30}
        refreshControl={useSyncRefreshControl()}
        style={[
          { backgroundColor: background, marginBottom },
          clearOfDock,
          wide && [WIDE_GUTTER, webStyle({ colorScheme })],
        ]}
        contentContainerStyle={[
          { padding: space.lg },
          wide && { width: '100%', maxWidth: size.contentMax, alignSelf: 'center' },
        ]}
        {...props}
      />
    </ScrollAround>
  )
}
