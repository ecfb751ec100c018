import { useState } from 'react'
import { useTranslation } from '@/i18n'
import { initStandaloneAuth, unsubscribeReport } from '@/services'
import { AppText, Button, LiveRegion } from '@/ui'
import { Box } from '@/ui/layer'
import { AuthScreen } from '@/ui/page/AuthScreen'
import { leaveStandalone, pageToken } from './pageAddress'

type View = 'confirm' | 'sending' | 'failed' | 'done' | 'linkInvalid'

/** Opened by the link of a report mail, outside the app and without a session. */
export function ReportUnsubscribePage() {
  const { t } = useTranslation()
  const token = pageToken.get()
  const [view, setView] = useState<View>(token === null ? 'linkInvalid' : 'confirm')
  const isOver = view === 'done' || view === 'linkInvalid'

  async function unsubscribe() {
    if (token === null || view === 'sending') return
    setView('sending')
    try {
      initStandaloneAuth()
      await unsubscribeReport(token)
      pageToken.set(null)
      setView('done')
    } catch {
      setView('failed')
    }
  }

  return (
    <AuthScreen
      title={t('report.unsubscribe.title')}
      subtitle={isOver ? undefined : t('report.unsubscribe.subtitle')}
    >
      <Box>
        <LiveRegion testID="report-unsubscribe-live">
          {view === 'done' && (
            <AppText testID="report-unsubscribe-done">{t('report.unsubscribe.done')}</AppText>
          )}
          {view === 'linkInvalid' && (
            <AppText testID="report-unsubscribe-invalid">
              {t('report.unsubscribe.linkInvalid')}
            </AppText>
          )}
          {view === 'failed' && (
            <AppText testID="report-unsubscribe-error" color="$dangerText" marginBottom="$lg">
              {t('report.unsubscribe.error')}
            </AppText>
          )}
        </LiveRegion>
        {!isOver && (
          <Button
            testID="report-unsubscribe-submit"
            busy={view === 'sending'}
            onPress={unsubscribe}
          >
            {t('report.unsubscribe.submit')}
          </Button>
        )}
      </Box>
      {isOver && (
        <Button testID="report-unsubscribe-home" onPress={() => leaveStandalone('home')}>
          {t('report.unsubscribe.toApp')}
        </Button>
      )}
    </AuthScreen>
  )
}
