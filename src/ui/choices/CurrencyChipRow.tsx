import { useState } from 'react'
import { useTranslation } from '@/i18n'
import { Chip } from '../controls/Chip'
import { ChoiceGroup } from '../controls/ChoiceGroup'
import { Box, Row, Scroll } from '../layer'
import { webStyle } from '../theme/webStyle'
import { CurrencyChip } from './CurrencyChip'
import { currencyChipList } from './currencyChips'

/** How much of the strip's end fades; the last chip can be scrolled clear of it. */
const FADE_WIDTH = 16

/** The likely currencies in one strip, and the way to all others. */
export function CurrencyChipRow({
  value,
  accountCurrency,
  onChange,
  onMore,
}: {
  value: string
  accountCurrency: string | null | undefined
  onChange: (code: string) => void
  onMore: () => void
}) {
  const { t } = useTranslation()
  // The currency that was chosen at the first tap keeps its place, so that no chip moves away
  // under the finger.
  const [held, setHeld] = useState<string | null>(null)
  const anchor = held ?? value
  return (
    <Row gap="$sm" alignItems="center" role="group" aria-label={t('form.cross.currency')}>
      <Scroll
        testID="tx-cur-scroll"
        horizontal
        showsHorizontalScrollIndicator={false}
        flex={1}
        // A chip that goes on beyond the end fades: cut off, its edge would be a stray line.
        fadingEdgeLength={FADE_WIDTH}
        style={webStyle({
          maskImage: `linear-gradient(to left, transparent, black ${FADE_WIDTH}px)`,
        })}
        contentContainerStyle={{ paddingRight: FADE_WIDTH }}
      >
        <ChoiceGroup flexDirection="row" gap="$sm">
          {currencyChipList(accountCurrency, value, anchor).map((code) => (
            <CurrencyChip
              key={code}
              testID={`tx-cur-${code}`}
              code={code}
              selected={code === value}
              onPress={() => {
                setHeld(anchor)
                onChange(code)
              }}
            />
          ))}
        </ChoiceGroup>
      </Scroll>
      <Box flexShrink={0}>
        <Chip testID="tx-cur-more" label={t('form.cross.more')} onPress={onMore} />
      </Box>
    </Row>
  )
}
