import { NBSP } from '@/core'
import { useTranslation } from '@/i18n'
import { AppText, Money } from '@/ui'
import { pressA11y } from '@/ui/a11y/pressA11y'
import { CategoryLabel } from '@/ui/choices/CategoryLabel'
import { Box, Press, type StyleProps, type TextStyleToken } from '@/ui/layer'
import { TableRow } from '@/ui/lists/Table'
import { hyphenationProps } from '@/ui/text/hyphenation'
import { VerdictCard, verdictInk } from '../question/VerdictCard'
import { type QuickQueryItem, quickCardLabel, quickReason, quickTitle } from './quickAnswers'

/** The text sizes of a card, which its placeholder copies. */
export const QUICK_CARD_TEXT = {
  title: '$titleS',
  category: '$bodyS',
  amount: '$moneyM',
} as const satisfies Record<string, TextStyleToken>

/** "well" is a card inside another card. */
export type QuickCardTone = 'card' | 'well'

export const quickCardFrame = (tone: QuickCardTone): StyleProps => ({
  borderRadius: '$card',
  gap: '$sm',
  ...(tone === 'well' ? { bg: '$surfaceAlt', p: '$md' } : { bg: '$surface', p: '$lg' }),
})

/** What both layouts show of a check. */
interface Shown {
  item: QuickQueryItem
  title: string
  /** All of it in one sentence, for screen readers. */
  spoken: string
  onPress: (() => void) | undefined
}

/** A saved check with its answer, as a card or as the row of a table. */
export function QuickQueryCard({
  item,
  onPress,
  tone = 'card',
  layout = 'card',
}: {
  item: QuickQueryItem
  onPress?: () => void
  tone?: QuickCardTone
  layout?: 'card' | 'row'
}) {
  const { t, locale } = useTranslation()
  const { query, categoryName, answer } = item
  const title = quickTitle(item, t)
  const spoken = quickCardLabel({
    title,
    category: query.label ? (categoryName ?? t('quick.categoryAny')) : null,
    amount: query.amount,
    currency: query.currency,
    locale,
    answer:
      answer.status === 'answered'
        ? {
            verdict: t(`budget.verdict.${answer.verdict}`),
            freeAfter: answer.freeAfter,
            freeAfterCurrency: answer.currency,
          }
        : { reason: quickReason(answer, t) },
  })
  const shown = { item, title, spoken, onPress }
  return layout === 'row' ? <QuickQueryRow {...shown} /> : <QuickCard {...shown} tone={tone} />
}

function QuickCard({ tone, ...shown }: Shown & { tone: QuickCardTone }) {
  const { item, spoken, onPress } = shown
  const { id, amount, currency } = item.query
  return (
    <Press
      testID={`quick-card-${id}`}
      {...quickCardFrame(tone)}
      // Cards in one row are equally tall, with their answers in line.
      flexGrow={1}
      justifyContent="space-between"
      pressStyle={{ opacity: 0.6 }}
      onPress={onPress}
      // One element to a reader, and a button when it can be pressed.
      accessible
      aria-label={spoken}
      {...pressA11y(onPress)}
    >
      <Box gap="$xs">
        <Title {...shown} size={QUICK_CARD_TEXT.title} lines={2} />
        <Category
          item={item}
          size={QUICK_CARD_TEXT.category}
          emptySize={QUICK_CARD_TEXT.category}
        />
        <WordEnd />
        <Money
          testID={`quick-amount-${id}`}
          amount={amount}
          currency={currency}
          size={QUICK_CARD_TEXT.amount}
          wrap
        />
      </Box>
      <Answer {...shown} />
    </Press>
  )
}

const COLUMNS = [
  { key: 'what', flex: 3 },
  { key: 'amount', flex: 2, numeric: true },
  { key: 'answer', flex: 3, numeric: true },
] as const

/** The wide layout's table has one of these for each check. */
function QuickQueryRow(shown: Shown) {
  const { item, spoken, onPress } = shown
  const { id, amount, currency } = item.query
  return (
    <TableRow
      testID={`quick-card-${id}`}
      columns={COLUMNS}
      a11yLabel={spoken}
      onPress={onPress}
      cells={{
        what: (
          <>
            <Title {...shown} size="$bodyS" lines={1} />
            <Category item={item} size="$label" emptySize="$caption" />
          </>
        ),
        amount: (
          <>
            <WordEnd />
            <Money
              testID={`quick-amount-${id}`}
              amount={amount}
              currency={currency}
              size="$bodyS"
              strong
              align="end"
            />
          </>
        ),
        answer: <Answer {...shown} textAlign="right" />,
      }}
    />
  )
}

/**
 * Parts neighbouring texts without taking room. Voice control looks for the words on a button in its
 * label, and to a browser "Cafe" above "45.00" is one word.
 */
const WordEnd = () => <AppText position="absolute">{NBSP}</AppText>

function Title({
  item: { query, categoryName, categoryIcon },
  title,
  size,
  lines,
}: Shown & { size: TextStyleToken; lines: number }) {
  const testID = `quick-title-${query.id}`
  if (!query.label && categoryName !== null) {
    return (
      <CategoryLabel
        testID={testID}
        name={categoryName}
        icon={categoryIcon}
        type="expense"
        size={size}
        numberOfLines={lines}
        hyphenate
      />
    )
  }
  return (
    <AppText
      testID={testID}
      size={size}
      numberOfLines={lines}
      ellipsizeMode="tail"
      {...hyphenationProps()}
    >
      {title}
    </AppText>
  )
}

/** Below a label, what the check is for; without a label the title says it already. */
function Category({
  item: { query, categoryName, categoryIcon },
  size,
  emptySize,
}: {
  item: QuickQueryItem
  size: TextStyleToken
  emptySize: TextStyleToken
}) {
  const { t } = useTranslation()
  if (!query.label) return null
  return (
    <>
      <WordEnd />
      {categoryName === null ? (
        <AppText size={emptySize} color="$textSecondary" numberOfLines={1}>
          {t('quick.categoryAny')}
        </AppText>
      ) : (
        <CategoryLabel
          testID={`quick-category-${query.id}`}
          name={categoryName}
          icon={categoryIcon}
          type="expense"
          size={size}
          tone="secondary"
        />
      )}
    </>
  )
}

function Answer({ item: { query, answer }, textAlign }: Shown & { textAlign?: 'right' }) {
  const { t } = useTranslation()
  return (
    <>
      <WordEnd />
      {answer.status === 'answered' ? (
        <VerdictCard
          compact
          testID={`quick-verdict-${query.id}`}
          verdict={answer.verdict}
          label={t(`budget.verdict.${answer.verdict}`)}
        >
          {answer.freeAfter !== null && (
            <Box maxW="100%">
              <WordEnd />
              <Money
                amount={answer.freeAfter}
                currency={answer.currency}
                size="$label"
                wrap
                color={verdictInk(answer.verdict)}
              />
            </Box>
          )}
        </VerdictCard>
      ) : (
        <AppText
          testID={`quick-reason-${query.id}`}
          size="$bodyS"
          color="$warningText"
          textAlign={textAlign}
        >
          {quickReason(answer, t)}
        </AppText>
      )}
    </>
  )
}
