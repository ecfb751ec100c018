import { SectionList, type SectionListProps } from 'react-native'
import { useTheme } from '../layer'
import { config } from '../theme/kitConfig'
import { useAppColorScheme } from '../theme/themePreference'
import { useWideWeb } from '../theme/useWideWeb'
import { webStyle } from '../theme/webStyle'
import { WIDE_GUTTER } from '../theme/wide'
import { useSyncRefreshControl } from './useSyncRefreshControl'

const { space, size } = config.tokens

/** The scroll view of a tab with a long list under headings: it draws only the rows near the screen. */
export function LongTabScroll<Row extends { id: string }, Section>(
  props: SectionListProps<Row, Section>,
) {
  const { background } = useTheme()
  const wide = useWideWeb()
  const colorScheme = useAppColorScheme()
  return (
    <SectionList
      keyExtractor={({ id }) => id}
      stickySectionHeadersEnabled={false}
      keyboardShouldPersistTaps="handled"
      // What else the tab holds fills most of a phone's screen; more rows follow at once.
      initialNumToRender={wide ? 16 : 6}
      windowSize={11}
      maxToRenderPerBatch={30}
      refreshControl={useSyncRefreshControl()}
      style={[{ backgroundColor: background }, wide && [WIDE_GUTTER, webStyle({ colorScheme })]]}
      contentContainerStyle={[
        { padding: space.lg },
        wide && { width: '100%', maxWidth: size.contentMax, alignSelf: 'center' },
      ]}
      {...props}
    />
  )
}
