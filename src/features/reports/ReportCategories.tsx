import type { ReactNode } from 'react'
import type { AmountMinor, ReportChange } from '@/core'
import type { CategoryRecord } from '@/data/schema/records'
import { useTranslation } from '@/i18n'
import { AppText, Money, ProgressBar } from '@/ui'
import { CategoryLabel } from '@/ui/choices/CategoryLabel'
import { Row } from '@/ui/layer'
import {
  ChangeLine,
  REPORT_TEXT,
  ReportGroup,
  ReportLine,
  ReportSection,
  usePercentText,
} from './ReportLines'
import type { Report } from './useReport'

/** Where the money went: the largest categories, each with its share of all that was spent. */
export function CategoriesCard({ report }: { report: Report }) {
  const { t } = useTranslation()
  const { categories, other, counted, categoryOf } = report
  return (
    <ReportSection testID="report-categories" title={t('report.section.categories')}>
      {counted === 0 && (
        <AppText testID="report-empty" color="$textSecondary">
          {t('tx.summary.emptyPeriod')}
        </AppText>
      )}
      {categories.map(({ categoryId, ...part }) => (
        <Part
          key={categoryId ?? 'none'}
          testID={`report-cat-${categoryId ?? 'none'}`}
          label={<CategoryText category={categoryOf(categoryId)} />}
          report={report}
          {...part}
        />
      ))}
      {other && (
        <Part
          testID="report-cat-other"
          label={t('report.other', { count: other.count })}
          report={report}
          amount={other.amount}
          percent={other.percent}
        />
      )}
    </ReportSection>
  )
}

/** A part of all expenses: how much, as a bar and in percent, and how that has changed. */
function Part({
  testID,
  label,
  report: { currency, summary },
  amount,
  percent,
  change,
}: {
  testID: string
  label: ReactNode
  report: Report
  amount: AmountMinor
  percent: number | null
  change?: ReportChange | null
}) {
  const percentText = usePercentText()
  return (
    <ReportGroup testID={testID}>
      <ReportLine label={label}>
        <Money amount={amount} currency={currency} size={REPORT_TEXT.figure} />
      </ReportLine>
      <ProgressBar value={summary.expense > 0 ? amount / summary.expense : 0} />
      <Row flexWrap="wrap" justifyContent="space-between" alignItems="baseline" columnGap="$md">
        <AppText testID={`${testID}-hint`} size="$bodyS" color="$textTertiary">
          {percent !== null && percentText(percent)}
        </AppText>
        {change && <ChangeLine change={change} currency={currency} />}
      </Row>
    </ReportGroup>
  )
}

export function CategoryText({ category }: { category: CategoryRecord | undefined }) {
  const { t } = useTranslation()
  return (
    <CategoryLabel
      name={category?.name ?? t('tx.uncategorized')}
      icon={category?.icon}
      type={category?.type ?? 'expense'}
      tone="secondary"
    />
  )
}
