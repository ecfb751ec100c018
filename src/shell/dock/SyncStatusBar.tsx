import { useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import { refreshPhase } from '@/sync'
import { StatusBanner } from './StatusBanner'
import { refreshBanner, SYNC_BANNER } from './syncView'
import { useSyncView } from './useSyncView'

/** Tells whether the records reach the service, and for a while how a refresh by hand went. */
export function SyncStatusBar() {
  const { t } = useTranslation()
  const { state, pending } = useSyncView()
  const refresh = refreshBanner(useStore(refreshPhase))
  const banner = refresh ?? SYNC_BANNER[state]
  return (
    <StatusBanner
      testID="sync-status-bar"
      tone={banner?.tone ?? 'neutral'}
      hidden={banner === null}
      title={banner ? t(banner.key) : ''}
      detail={pending > 0 ? t('sync.pending', { n: pending }) : ''}
      // The room for the count spares a jump with every write; an outcome soon goes anyway.
      reserveDetail={!refresh?.announce}
      announce={banner?.announce ?? false}
    />
  )
}
