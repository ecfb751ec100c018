import { type ReactNode, useId } from 'react'
import {
  type AmountMinor,
  type CategoryEnvelope,
  formatMoney,
  formatMoneyParts,
  limitUsage,
} from '@/core'
import { useTranslation } from '@/i18n'
import { AppText, Money, ProgressBar } from '@/ui'
import { pressA11y } from '@/ui/a11y/pressA11y'
import { CategoryLabel } from '@/ui/choices/CategoryLabel'
import { Box, INNER_RING, Press, Row } from '@/ui/layer'
import { FittedText } from '@/ui/text/FittedText'
import type { MoneyTone } from '@/ui/text/Money'
import { useRowStacked } from '@/ui/theme/useRowStacked'
import { useWideWeb } from '@/ui/theme/useWideWeb'

/** Room for an amount of some hundred thousands; greater ones shrink. */
const FIGURE_WIDTH = 88

/**
 * What is planned and what was spent, in the same place in every row and below their headings.
 * Large text has a line for the two alone, which they share.
 */
function Figures({ planned, spent }: { planned: ReactNode; spent: ReactNode }) {
  const width = useRowStacked() ? { flex: 1 } : { width: FIGURE_WIDTH }
  return (
    <Row gap="$sm">
      {[planned, spent].map((figure, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the place is the column
        <Box key={index} alignItems="flex-end" {...width}>
          {figure}
        </Box>
      ))}
    </Row>
  )
}

/** The title of the limit above names the currency. */
function Figure({
  amount,
  currency,
  tone,
}: {
  amount: AmountMinor
  currency: string
  tone: MoneyTone
}) {
  return (
    <Box maxW="100%">
      <Money amount={amount} currency={currency} size="$moneyS" tone={tone} bare fit />
    </Box>
  )
}

/** A name and its figures: beside them, large text would leave no room for the name. */
const lineOf = (largeText: boolean) =>
  largeText
    ? ({ flexDirection: 'column', alignItems: 'stretch' } as const)
    : ({ flexDirection: 'row', alignItems: 'center' } as const)

/** A titled group of categories. */
export function EnvelopeSection({
  title,
  columns = true,
  children,
}: {
  title: string
  /** Whether the rows have figures to head. */
  columns?: boolean
  children: ReactNode
}) {
  const { t } = useTranslation()
  const wide = useWideWeb()
  const largeText = useRowStacked()
  const heading = (figure: 'planned' | 'spent') => (
    <FittedText size="$label" color="$textTertiary">
      {t(`budget.col.${figure}`)}
    </FittedText>
  )
  return (
    <Box {...(wide && { borderRadius: '$card', overflow: 'hidden' })}>
      <Box bg="$surfaceAlt" px="$lg" py="$sm" gap="$sm" {...lineOf(largeText)}>
        <AppText
          size="$label"
          color="$textSecondary"
          role="heading"
          aria-level={2}
          {...(!largeText && { flex: 1 })}
        >
          {title}
        </AppText>
        {columns && <Figures planned={heading('planned')} spent={heading('spent')} />}
      </Box>
      <Box bg="$surface">{children}</Box>
    </Box>
  )
}

/** One category, with its envelope where money is planned for it. */
export function BudgetCategoryRow({
  name,
  icon,
  envelope: { planned, spent, remaining },
  currency,
  onPress,
  testID,
}: {
  name: string
  icon: string
  envelope: CategoryEnvelope
  currency: string
  onPress: () => void
  testID: string
}) {
  const { t, locale } = useTranslation()
  const largeText = useRowStacked()
  const overspent = remaining !== null && remaining < 0
  const hintId = useId()
  const shown = (amount: AmountMinor) => formatMoneyParts(amount, currency, { locale }).number
  const money = (amount: AmountMinor) => formatMoney(amount, currency, { locale })
  // Voice control looks for the words on a button in its name.
  const figures = planned === null ? [] : [shown(planned), shown(spent)]
  const label = [name, ...figures, ...(overspent ? [t('budget.overspent')] : [])].join(', ')
  // Seen, the two amounts stand below their headings; heard, each has to say what it is.
  const hint =
    planned === null
      ? undefined
      : `${t('budget.col.planned')} ${money(planned)}, ${t('budget.col.spent')} ${money(spent)}`
  return (
    <Press
      testID={testID}
      px="$lg"
      py="$md"
      gap="$sm"
      minHeight="$touch"
      justifyContent="center"
      focusStyle={INNER_RING}
      pressStyle={{ opacity: 0.6 }}
      onPress={onPress}
      aria-describedby={hint && hintId}
      {...pressA11y(onPress, 'button', { label, hint })}
    >
      <Box gap="$sm" {...lineOf(largeText)}>
        <CategoryLabel
          testID={`${testID}-label`}
          name={name}
          icon={icon}
          type="expense"
          size="$bodyS"
          numberOfLines={2}
          hyphenate
          {...(!largeText && { flex: 1 })}
        />
        {planned !== null && (
          <Figures
            planned={<Figure amount={planned} currency={currency} tone="neutral" />}
            spent={
              <Figure amount={spent} currency={currency} tone={overspent ? 'expense' : 'muted'} />
            }
          />
        )}
      </Box>
      {planned !== null && (
        <ProgressBar
          testID={`${testID}-bar`}
          value={limitUsage(spent, planned)}
          tone={overspent ? 'danger' : 'brand'}
        />
      )}
      {overspent && (
        <AppText testID={`${testID}-overspent`} size="$bodyS" color="$dangerText" textAlign="right">
          {t('budget.overspent')}
        </AppText>
      )}
      {/* Browsers have no hints: they read the element that the button names. */}
      {hint && (
        <AppText id={hintId} display="none">
          {hint}
        </AppText>
      )}
    </Press>
  )
}
