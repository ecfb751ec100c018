import ArrowLeftRight from 'lucide-react-native/icons/arrow-left-right'
import CircleArrowUp from 'lucide-react-native/icons/circle-arrow-up'
import Receipt from 'lucide-react-native/icons/receipt'
import { useWindowDimensions } from 'react-native'
import type { CategoryRecord, TransactionRecord } from '@/data/schema/records'
import { useTranslation } from '@/i18n'
import { AppText, ListRow } from '@/ui'
import { A11Y_HIDDEN } from '@/ui/a11y/a11y'
import { categoryGlyphFor, type Glyph } from '@/ui/choices/categoryIcons'
import { Box, Row } from '@/ui/layer'
import { Tile, type TileTone } from '@/ui/lists/Tile'
import { borderWidth, textStyles } from '@/ui/theme/tokens'
import { openRow } from './openRow'
import { type RowDetailParts, type RowSources, rowAuthor, rowDetails, rowTitle } from './rowText'
import { Separator } from './Separator'
import { TransactionAmount } from './TransactionAmount'

export interface TransactionRowProps {
  tx: TransactionRecord
  sources: RowSources
  /** Another device's later edit has replaced the user's own. */
  overwritten?: boolean
}

/** One transaction in a list by days. */
export function TransactionRow({ tx, sources, overwritten = false }: TransactionRowProps) {
  const { t } = useTranslation()
  const author = rowAuthor(tx, sources)
  return (
    <Row minHeight="$row" alignItems="center" gap="$md">
      <TypeTile tx={tx} category={sources.categories.get(tx.categoryId ?? '')} author={author} />
      <Box flex={1}>
        <ListRow
          title={rowTitle(tx, sources)}
          right={
            <Box alignSelf="center">
              <TransactionAmount tx={tx} />
            </Box>
          }
          onPress={() => openRow(tx)}
          // Leaves the ring of the keyboard's focus its room between the rows.
          frame={{ py: '$sm', marginVertical: '$xs' }}
        >
          <Row testID={`tx-meta-${tx.id}`}>
            {author && (
              <>
                <Detail testID={`tx-author-${tx.id}`}>{author}</Detail>
                <Separator />
              </>
            )}
            <DetailsLine id={tx.id} details={rowDetails(tx, sources)} />
          </Row>
          {overwritten && (
            <AppText testID={`tx-overwritten-${tx.id}`} size="$bodyS" color="$warningText">
              {t('tx.overwritten')}
            </AppText>
          )}
        </ListRow>
      </Box>
    </Row>
  )
}

const TILES: Readonly<Record<TransactionRecord['type'], { icon: Glyph; tone: TileTone }>> = {
  transfer: { icon: ArrowLeftRight, tone: 'transfer' },
  income: { icon: CircleArrowUp, tone: 'income' },
  expense: { icon: Receipt, tone: 'default' },
}

function TypeTile({
  tx,
  category,
  author,
}: {
  tx: TransactionRecord
  category: Pick<CategoryRecord, 'icon' | 'type'> | undefined
  author: string | null
}) {
  const plain = TILES[tx.type]
  return (
    <Box>
      <Tile
        testID={`tx-tile-${tx.id}`}
        icon={category ? categoryGlyphFor(category.icon, category.type) : plain.icon}
        tone={plain.tone}
      />
      {author && (
        <Box
          testID={`tx-avatar-${tx.id}`}
          position="absolute"
          right={-6}
          bottom={-6}
          width="$avatarBadge"
          height="$avatarBadge"
          alignItems="center"
          justifyContent="center"
          borderRadius="$pill"
          borderWidth={borderWidth.ringOff}
          borderColor="$surface"
          bg="$brand"
          {...A11Y_HIDDEN}
        >
          <AppText size="$label" color="$onBrandFill">
            {authorInitial(author)}
          </AppText>
        </Box>
      )}
    </Box>
  )
}

/** A letter outside the common ones takes two places in a text. */
const authorInitial = (author: string): string => ([...author.trim()][0] ?? '').toLocaleUpperCase()

const TAIL_MIN_EM = 3

/**
 * Account, time and note on one line. The account is the first to be cut; a note without room for
 * a few letters wraps to a second line, which doesn't show.
 */
function DetailsLine({ id, details }: { id: string; details: RowDetailParts }) {
  const { fontScale } = useWindowDimensions()
  const { size, lineHeight } = textStyles.bodyS
  const { account, time, rest } = details
  return (
    <Row
      testID={`tx-details-${id}`}
      flex={1}
      flexWrap="wrap"
      overflow="hidden"
      style={{ height: lineHeight * fontScale }}
    >
      <Row maxW="100%">
        {account !== '' && (
          <>
            <Detail testID={`tx-account-${id}`}>{account}</Detail>
            <Separator />
          </>
        )}
        <Detail testID={`tx-time-${id}`} flexShrink={0}>
          {time}
        </Detail>
      </Row>
      {rest !== '' && (
        <Row
          testID={`tx-rest-box-${id}`}
          flex={1}
          style={{ minWidth: Math.ceil(TAIL_MIN_EM * size * Math.max(1, fontScale)) }}
        >
          <Separator testID={`tx-rest-sep-${id}`} />
          <Detail testID={`tx-rest-${id}`}>{rest}</Detail>
        </Row>
      )}
    </Row>
  )
}

function Detail({
  testID,
  flexShrink = 1,
  children,
}: {
  testID: string
  flexShrink?: number
  children: string
}) {
  return (
    <AppText
      testID={testID}
      size="$bodyS"
      color="$textSecondary"
      numberOfLines={1}
      flexShrink={flexShrink}
    >
      {children}
    </AppText>
  )
}
