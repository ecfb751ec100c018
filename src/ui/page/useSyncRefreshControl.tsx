import type { ReactElement } from 'react'
import { RefreshControl, type RefreshControlProps } from 'react-native'
import { useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import { refreshPhase, requestSync, useRefreshAvailable } from '@/sync'
import { useTheme } from '../layer'

/** Pulling a screen down synchronises now; nothing without an account to synchronise with. */
export function useSyncRefreshControl(): ReactElement<RefreshControlProps> | undefined {
  const { t } = useTranslation()
  const { brand, surface, textSecondary } = useTheme()
  const available = useRefreshAvailable()
  const { kind } = useStore(refreshPhase)
  if (!available) return undefined
  return (
    <RefreshControl
      testID="sync-refresh-control"
      refreshing={kind === 'running'}
      // The status dock tells how it ended.
      onRefresh={() => void requestSync()}
      colors={[brand]}
      tintColor={brand}
      progressBackgroundColor={surface}
      title={t('sync.refresh.running')}
      titleColor={textSecondary}
    />
  )
}
