import type { AmountMinor } from '@/core'
import type { CategoryRecord } from '@/data/schema/records'
import { useTranslation } from '@/i18n'
import { AppText, Money, ProgressBar } from '@/ui'
import { CategoryLabel } from '@/ui/choices/CategoryLabel'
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
export function CategoriesCard({
  report: { categories, other, counted, currency, summary, categoryOf },
}: {
  report: Report
}) {
  const { t } = useTranslation()
  const percentText = usePercentText()
  const share = (amount: AmountMinor) => (
    <ProgressBar value={summary.expense > 0 ? amount / summary.expense : 0} />
  )
  return (
    <ReportSection testID="report-categories" title={t('report.section.categories')}>
      {counted === 0 && (
        <AppText testID="report-empty" color="$textSecondary">
          {t('tx.summary.emptyPeriod')}
        </AppText>
      )}
      {categories.map(({ categoryId, amount, percent, change }) => (
        <ReportGroup key={categoryId ?? 'none'}>
          <ReportLine
            testID={`report-cat-${categoryId ?? 'none'}`}
            label={<CategoryText category={categoryOf(categoryId)} />}
            hint={percent === null ? undefined : percentText(percent)}
          >
            <Money amount={amount} currency={currency} size={REPORT_TEXT.figure} />
          </ReportLine>
          {share(amount)}
          {change && <ChangeLine change={change} currency={currency} />}
        </ReportGroup>
      ))}
      {other && (
        <ReportGroup>
          <ReportLine
            testID="report-cat-other"
            label={t('report.other', { count: other.count })}
            hint={other.percent === null ? undefined : percentText(other.percent)}
          >
            <Money amount={other.amount} currency={currency} size={REPORT_TEXT.figure} />
          </ReportLine>
          {share(other.amount)}
        </ReportGroup>
      )}
    </ReportSection>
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
