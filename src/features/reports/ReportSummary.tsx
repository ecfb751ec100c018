import { useTranslation } from '@/i18n'
import { Card, Money } from '@/ui'
import { Row, type StyleProps } from '@/ui/layer'
import { StatTile } from '@/ui/lists/StatTile'
import { OptionalMoney } from '../budget/OptionalMoney'
import { summaryFigures } from '../transactions/list/periodSummary'
import {
  ChangeLine,
  REPORT_TEXT,
  ReportGroup,
  ReportLine,
  ReportNote,
  ReportSection,
} from './ReportLines'
import type { Report } from './useReport'

/** Tiles share a row as long as each stays wide enough for its amount. */
const TILE_FRAME = { flexBasis: 176, minWidth: 176 } as const satisfies StyleProps

/** What came in and went out, in lines below one another. */
export function SummaryCard({ report }: { report: Report }) {
  const { t } = useTranslation()
  return (
    <ReportSection testID="report-summary" title={t('report.section.summary')}>
      {summaryFigures(report.summary, report.scope).map(({ id, label, amount }) => (
        <ReportGroup key={id}>
          <ReportLine testID={`report-${id}`} label={t(label)}>
            <Money
              amount={amount}
              currency={report.currency}
              size={id === 'net' ? REPORT_TEXT.net : REPORT_TEXT.figure}
              explicitSign={id === 'net'}
            />
          </ReportLine>
          {id === 'expense' && <Comparison report={report} align="end" />}
        </ReportGroup>
      ))}
    </ReportSection>
  )
}

/** The same as tiles side by side, with what may be spent now. */
export function SummaryTiles({ report }: { report: Report }) {
  const { t } = useTranslation()
  const { canSpend } = report
  return (
    <Row testID="report-summary" flexWrap="wrap" gap="$lg">
      {summaryFigures(report.summary, report.scope).map(({ id, label, amount }) => (
        <StatTile
          key={id}
          testID={`report-${id}`}
          label={t(label)}
          footer={id === 'expense' && <Comparison report={report} align="start" />}
          frame={TILE_FRAME}
        >
          <Money
            amount={amount}
            currency={report.currency}
            size={REPORT_TEXT.tile}
            explicitSign={id === 'net'}
            fit
          />
        </StatTile>
      ))}
      {canSpend && (
        <StatTile
          testID="report-can-spend"
          label={t('report.canSpend')}
          tone="hero"
          footer={<WithoutRate count={canSpend.withoutRate} />}
          frame={TILE_FRAME}
        >
          <OptionalMoney {...canSpend} size={REPORT_TEXT.tile} />
        </StatTile>
      )}
    </Row>
  )
}

/** What may be spent now, in the report of the week that has just ended. */
export function CanSpendCard({ report: { canSpend } }: { report: Report }) {
  const { t } = useTranslation()
  if (!canSpend) return null
  return (
    <Card testID="report-can-spend" gap="$xs">
      <ReportLine label={t('report.canSpend')}>
        <OptionalMoney {...canSpend} size={REPORT_TEXT.figure} />
      </ReportLine>
      <WithoutRate count={canSpend.withoutRate} />
    </Card>
  )
}

function WithoutRate({ count }: { count: number }) {
  const { t } = useTranslation()
  if (count <= 0) return null
  return (
    <ReportNote testID="report-reserve-without-rate">
      {t('budget.reserve.withoutRate', { count })}
    </ReportNote>
  )
}

function Comparison({
  report: { comparison, currency },
  align,
}: {
  report: Report
  align: 'start' | 'end'
}) {
  const { t } = useTranslation()
  if (!comparison) {
    return <ReportNote testID="report-comparison-hidden">{t('report.comparisonHidden')}</ReportNote>
  }
  return (
    <>
      <ChangeLine
        testID="report-expense-change"
        change={comparison.expense}
        currency={currency}
        align={align}
      />
      {comparison.previousEmpty && (
        <ReportNote testID="report-previous-empty">{t('report.previousEmpty')}</ReportNote>
      )}
    </>
  )
}
