import Search from 'lucide-react-native/icons/search'
import { useRef, useState } from 'react'
import type { TextInput } from 'react-native'
import { useTranslation } from '@/i18n'
import { AppText, Button, LiveRegion } from '@/ui'
import { A11Y_HIDDEN } from '@/ui/a11y/a11y'
import { ChoiceChips } from '@/ui/controls/ChoiceChips'
import { Box, INNER_RING, Input, Row, useOnTop, useTheme } from '@/ui/layer'
import { useKeyboardOpen } from '@/ui/page/keyboard'
import { useTypedKeys } from '@/ui/page/typedKeys'
import { borderWidth, iconSize } from '@/ui/theme/tokens'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { webStyle } from '@/ui/theme/webStyle'
import { TX_KINDS, type TxFilter } from './filter'

/** Narrows the list by a text and by the kind of transaction. */
export function TxFilterBar({
  filter,
  found,
  onChange,
}: {
  filter: TxFilter
  /** Null while nothing is filtered. */
  found: number | null
  onChange: (part: Partial<TxFilter>) => void
}) {
  const { t } = useTranslation()
  const wide = useWideWeb()
  const Container = wide ? Row : Box
  return (
    <Box testID="tx-filter-bar">
      <Container testID="tx-filter-controls" gap="$md" alignItems={wide ? 'center' : 'stretch'}>
        <SearchBox query={filter.query} onQuery={(query) => onChange({ query })} />
        <ChoiceChips
          label={t('tx.filter.label')}
          size="sm"
          items={TX_KINDS.map((kind) => ({
            value: kind,
            label: t(`tx.filter.${kind}`),
            testID: `tx-kind-${kind}`,
          }))}
          value={filter.kind}
          onChange={(kind) => onChange({ kind })}
        />
      </Container>
      <LiveRegion>
        {found !== null && (
          <AppText testID="tx-found" size="$bodyS" color="$textSecondary" marginTop="$sm">
            {t('tx.found', { count: found })}
          </AppText>
        )}
      </LiveRegion>
    </Box>
  )
}

const SEARCH_BOX_MAX = 360

function SearchBox({ query, onQuery }: { query: string; onQuery: (query: string) => void }) {
  const { t } = useTranslation()
  const { textSecondary, textTertiary, brandText } = useTheme()
  const wide = useWideWeb()
  const input = useRef<TextInput>(null)
  const [focused, setFocused] = useState(false)
  // The keyboard would leave no room for what is found.
  const box = useOnTop(useKeyboardOpen() && focused)
  useTypedKeys((key) => {
    if (key !== '/') return false
    input.current?.focus()
    return true
  })
  return (
    <Row
      ref={box}
      testID="tx-search-box"
      alignItems="center"
      gap="$sm"
      px="$md"
      minHeight={wide ? '$chip' : '$touch'}
      bg="$surfaceAlt"
      borderRadius="$pill"
      borderWidth={borderWidth.hairline}
      borderColor={focused ? '$brand' : '$inputBorder'}
      {...(wide && { flexGrow: 1, flexShrink: 1, flexBasis: 0, maxW: SEARCH_BOX_MAX })}
      {...(focused && INNER_RING)}
    >
      <Box {...A11Y_HIDDEN}>
        <Search size={iconSize.md} color={textSecondary} />
      </Box>
      <Input
        ref={input}
        testID="tx-search"
        flex={1}
        // The whole height of the box takes a finger.
        alignSelf="stretch"
        family="$body"
        size={wide ? '$bodyS' : '$body'}
        color="$color"
        value={query}
        onChangeText={onQuery}
        placeholder={t('tx.search.placeholder')}
        placeholderTextColor={textTertiary}
        aria-label={t('tx.search.label')}
        returnKeyType="search"
        inputMode="search"
        autoCorrect={false}
        spellCheck={false}
        cursorColor={brandText}
        selectionColor={brandText}
        // The ring is around the whole box.
        outlineStyle="solid"
        outlineWidth={0}
        style={webStyle({ caretColor: brandText })}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
      />
    </Row>
  )
}

/** Takes the list's place when nothing passes the filter. */
export function TxFilterEmpty({ onReset }: { onReset: () => void }) {
  const { t } = useTranslation()
  return (
    <Box alignItems="center" gap="$md" py="$xxl">
      <AppText color="$textSecondary">{t('tx.search.nothing')}</AppText>
      <Button testID="tx-filter-reset" variant="tonal" onPress={onReset}>
        {t('tx.search.reset')}
      </Button>
    </Box>
  )
}
