import { useId } from 'react'
import { useTranslation } from '@/i18n'
import { openReport } from '@/shell/navigation/report'
import { AppText, Button, Card, ListRow } from '@/ui'

/** The way to the report of past periods: a card of its own, or a link in a toolbar. */
export function ReportEntry({ variant = 'card' }: { variant?: 'card' | 'link' }) {
  const { t } = useTranslation()
  const hintId = `report-entry-hint-${useId()}`
  if (variant === 'card') {
    return (
      <Card py="$xs">
        <ListRow
          testID="report-entry"
          title={t('report.entry')}
          subtitle={t('report.entryHint')}
          onPress={openReport}
        />
      </Card>
    )
  }
  return (
    <>
      <Button
        testID="report-entry"
        variant="text"
        density="compact"
        accessibilityHint={t('report.entryHint')}
        aria-describedby={hintId}
        onPress={openReport}
      >
        {t('report.entry')}
      </Button>
      {/* Browsers have no hints: they read the element that the button names. */}
      <AppText id={hintId} testID="report-entry-hint" display="none">
        {t('report.entryHint')}
      </AppText>
    </>
  )
}
