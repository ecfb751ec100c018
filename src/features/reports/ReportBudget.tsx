import { limitUsage } from '@/core'
import { useTranslation } from '@/i18n'
import { AppText, Money, ProgressBar } from '@/ui'
import { OptionalMoney } from '../budget/OptionalMoney'
import { CategoryText } from './ReportCategories'
import {
  REPORT_TEXT,
  ReportGroup,
  ReportLine,
  ReportNote,
  ReportSection,
  usePercentText,
} from './ReportLines'
import type { Report } from './useReport'

/** How the budget of the reported month ended. */
export function BudgetCard({ report: { budget, scope, categoryOf } }: { report: Report }) {
  const { t } = useTranslation()
  const percentText = usePercentText()
  if (!budget || budget === 'damaged') {
    return (
      <ReportSection testID="report-budget" title={t('report.section.budget')}>
        <ReportNote testID="report-no-budget">
          {t(budget ? 'state.notComputed' : 'report.noBudget')}
        </ReportNote>
      </ReportSection>
    )
  }
  const { currency, limit, spent, percent, overspent, carryOver } = budget
  return (
    <ReportSection testID="report-budget" title={t('report.section.budget')}>
      <ReportLine testID="report-limit" label={t('report.limit')}>
        <OptionalMoney amount={limit} currency={currency} size={REPORT_TEXT.figure} />
      </ReportLine>
      <ReportGroup>
        <ReportLine
          testID="report-spent"
          label={t(scope === 'space' ? 'report.spentSpace' : 'report.spent')}
          hint={
            percent === null ? undefined : t('report.ofLimit', { percent: percentText(percent) })
          }
        >
          <Money amount={spent} currency={currency} size={REPORT_TEXT.figure} />
        </ReportLine>
        {limit !== null && (
          <ProgressBar value={limitUsage(spent, limit)} tone={spent > limit ? 'danger' : 'brand'} />
        )}
      </ReportGroup>
      {overspent.length > 0 && (
        <ReportGroup testID="report-overspent">
          <AppText size="$caption" color="$textSecondary">
            {t('report.overspent')}
          </AppText>
          {overspent.map(({ categoryId, amount }) => (
            <ReportLine
              key={categoryId}
              testID={`report-overspent-${categoryId}`}
              label={<CategoryText category={categoryOf(categoryId)} />}
            >
              <Money amount={amount} currency={currency} size={REPORT_TEXT.figure} tone="expense" />
            </ReportLine>
          ))}
        </ReportGroup>
      )}
      {carryOver !== null && (
        <ReportLine testID="report-carry" label={t('report.carryOver')}>
          <Money amount={carryOver} currency={currency} size={REPORT_TEXT.figure} />
        </ReportLine>
      )}
    </ReportSection>
  )
}
