import { useState } from 'react'
import { LATEST_REPORT_OFFSET, REPORT_KINDS, type ReportKind, summaryRange } from '@/core'
import type { Load } from '@/data/live/load'
import { localDayOf, summaryRangeLabel, useDateFormatPrefs, useToday, useTranslation } from '@/i18n'
import { closeReport } from '@/shell/navigation/report'
import { Card, QueryState } from '@/ui'
import { PeriodPicker } from '@/ui/choices/PeriodPicker'
import { Row } from '@/ui/layer'
import { PushedScreen } from '@/ui/page/PushedScreen'
import { ClosedSpaceNotice } from '@/ui/scope/ClosedSpaceNotice'
import { ScopeSwitcher } from '@/ui/scope/ScopeSwitcher'
import { useSpaceView } from '@/ui/scope/useSpaceView'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { ReportContent } from './ReportContent'
import { ReportSkeleton } from './ReportSkeleton'
import { type Report, useReport } from './useReport'
import { useReportSettingsAction } from './useReportSettingsAction'

/** What a completed month or week of the active scope came to. */
export function ReportScreen() {
  const { t } = useTranslation()
  const wide = useWideWeb()
  const view = useSpaceView()
  const [{ kind, offset }, setPeriod] = useState<{ kind: ReportKind; offset: number }>({
    kind: 'month',
    offset: LATEST_REPORT_OFFSET,
  })
  const prefs = useDateFormatPrefs()
  const today = useToday()
  const load = useReport({ kind, offset, today, weekStart: prefs.weekStart }, view.scope)
  const settingsAction = useReportSettingsAction()
  if (view.closed) return <ClosedSpaceNotice closed={view.closed} />

  const range = summaryRange(kind, localDayOf(today), offset, prefs.weekStart)
  const step = (by: -1 | 1) => () =>
    setPeriod((now) => ({ ...now, offset: Math.min(now.offset + by, LATEST_REPORT_OFFSET) }))
  const picker = (
    <PeriodPicker
      id="report"
      kinds={REPORT_KINDS.map((value) => ({ value, label: t(`report.kind.${value}`) }))}
      kind={kind}
      label={summaryRangeLabel(range, prefs, t)}
      onKind={(chosen) => setPeriod({ kind: chosen, offset: LATEST_REPORT_OFFSET })}
      onPrev={step(-1)}
      onNext={offset < LATEST_REPORT_OFFSET ? step(1) : undefined}
      inline={wide}
    />
  )
  return (
    <PushedScreen
      testID="report"
      title={t('report.title')}
      onBack={closeReport}
      action={settingsAction}
    >
      {wide ? (
        <Row testID="report-toolbar" flexWrap="wrap" alignItems="center" gap="$lg">
          <ScopeSwitcher view={view} />
          {picker}
        </Row>
      ) : (
        <>
          <ScopeSwitcher view={view} />
          <Card testID="report-period">{picker}</Card>
        </>
      )}
      <ReportBody load={load} />
    </PushedScreen>
  )
}

function ReportBody({ load }: { load: Load<Report> }) {
  switch (load.status) {
    case 'ready':
      return <ReportContent report={load.value} />
    case 'loading':
      return <ReportSkeleton />
    default:
      return <QueryState state={load} />
  }
}
