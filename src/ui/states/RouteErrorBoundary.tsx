import { useEffect } from 'react'
import { forgetIdleRows } from '@/data/live/liveRows'
import { useTranslation } from '@/i18n'
import { reportRenderError } from '@/services/telemetry'
import { Box } from '../layer'
import { Explanation } from './QueryState'

/** Replaces a screen whose drawing failed, while the rest of the app keeps working. */
export function RouteErrorBoundary({ error, retry }: { error: Error; retry: () => unknown }) {
  const { t } = useTranslation()
  useEffect(() => {
    console.error(`[route] отрисовка маршрута упала: ${error.name}: ${error.message}`)
    reportRenderError(error)
  }, [error])
  return (
    <Box testID="route-error" flex={1} bg="$background">
      <Explanation
        title={t('state.routeError.title')}
        body={t('state.routeError.body')}
        retry={{
          label: t('state.routeError.retry'),
          onPress: () => {
            forgetIdleRows()
            return retry()
          },
        }}
      />
    </Box>
  )
}
