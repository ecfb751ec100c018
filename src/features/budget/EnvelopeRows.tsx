import type { ReactNode } from 'react'
import { type AmountMinor, type CategoryEnvelope, formatMoney } from '@/core'
import { limitUsage } from '@/data/budget/localDayMath'
import { useTranslation } from '@/i18n'
import { AppText, Money, ProgressBar } from '@/ui'
import { pressA11y } from '@/ui/a11y/pressA11y'
import { CategoryLabel } from '@/ui/choices/CategoryLabel'
import { Box, Press, Row } from '@/ui/layer'

/** Between what is planned and what was spent. */
const SLASH = '/'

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
  return (
    <Box>
      <Row bg="$surfaceAlt" px="$lg" py="$sm" gap="$md" justifyContent="space-between">
        <AppText size="$label" color="$textSecondary" role="heading" aria-level={2}>
          {title}
        </AppText>
        {columns && (
          <AppText size="$label" color="$textTertiary">
            {[t('budget.col.planned'), t('budget.col.spent')].join(` ${SLASH} `)}
          </AppText>
        )}
      </Row>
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
  const overspent = remaining !== null && remaining < 0
  const money = (amount: AmountMinor) => formatMoney(amount, currency, { locale })
  // Seen, the two amounts stand below their headings; heard, each has to say what it is.
  const spoken =
    planned === null
      ? name
      : [
          name,
          `${t('budget.col.planned')} ${money(planned)}`,
          `${t('budget.col.spent')} ${money(spent)}`,
          ...(overspent ? [t('budget.overspent')] : []),
        ].join(', ')
  return (
    <Press
      testID={testID}
      px="$lg"
      py="$md"
      gap="$sm"
      minHeight="$touch"
      justifyContent="center"
      pressStyle={{ opacity: 0.6 }}
      onPress={onPress}
      aria-label={spoken}
      {...pressA11y(onPress)}
    >
      <Row flexWrap="wrap" alignItems="center" justifyContent="space-between" columnGap="$md">
        <CategoryLabel
          testID={`${testID}-label`}
          name={name}
          icon={icon}
          type="expense"
          size="$bodyS"
        />
        {planned !== null && (
          <Row
            flexWrap="wrap"
            flexShrink={1}
            alignItems="center"
            justifyContent="flex-end"
            columnGap="$xs"
            marginLeft="auto"
          >
            <Money amount={planned} currency={currency} size="$moneyS" tone="planned" />
            <AppText size="$bodyS" color="$textTertiary">
              {SLASH}
            </AppText>
            <Money
              amount={spent}
              currency={currency}
              size="$moneyS"
              tone={overspent ? 'expense' : 'muted'}
            />
          </Row>
        )}
      </Row>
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
    </Press>
  )
}
