import { type PeriodSummary, SUMMARY_PERIOD_KINDS, type SummaryRange } from '@/core'
import type { Scope } from '@/data/scope/scope'
import { summaryRangeLabel, useDateFormatPrefs, useTranslation } from '@/i18n'
import { ReportEntry } from '@/shell/navigation/ReportEntry'
import { Card } from '@/ui'
import { PeriodPicker } from '@/ui/choices/PeriodPicker'
import { Box, Row } from '@/ui/layer'
import { ScopeSwitcher } from '@/ui/scope/ScopeSwitcher'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { SummaryFigures } from './SummaryFigures'
import type { PeriodSteps } from './useSummaryPeriod'

/** The choice of the budget and the period, with the period's figures. */
export function ActivityHeader({
  scope,
  range,
  steps,
  summary,
  outdated,
  currency,
}: {
  scope: Scope
  range: SummaryRange
  steps: PeriodSteps
  summary: PeriodSummary | null
  /** The figures are still those of the period chosen before. */
  outdated: boolean
  currency: string | null
}) {
  const { t } = useTranslation()
  const prefs = useDateFormatPrefs()
  const wide = useWideWeb()
  const picker = (
    <PeriodPicker
      id="tx-summary"
      kinds={SUMMARY_PERIOD_KINDS.map((value) => ({ value, label: t(`tx.summary.${value}`) }))}
      kind={range.kind}
      label={summaryRangeLabel(range, prefs, t)}
      onKind={steps.setKind}
      onPrev={steps.prev}
      onNext={steps.next}
      inline={wide}
    />
  )
  const figures = summary && currency && (
    <Box opacity={outdated ? 0.4 : 1} aria-busy={outdated}>
      <SummaryFigures summary={summary} currency={currency} scope={scope} />
    </Box>
  )
  if (wide) {
    return (
      <Box testID="tx-period-part">
        <Box testID="tx-summary" gap="$lg">
          <Row testID="tx-summary-toolbar" flexWrap="wrap" alignItems="center" gap="$lg">
            <ScopeSwitcher />
            {picker}
            <Box marginLeft="auto">
              <ReportEntry variant="link" />
            </Box>
          </Row>
          {figures}
        </Box>
      </Box>
    )
  }
  return (
    <>
      <ScopeSwitcher />
      <Card testID="tx-summary" gap="$sm">
        {picker}
        {figures}
      </Card>
      <ReportEntry />
    </>
  )
}
