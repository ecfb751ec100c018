import RefreshCw from 'lucide-react-native/icons/refresh-cw'
import { useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import { refreshPhase, requestSync, useRefreshAvailable } from '@/sync'
import { Button } from '../controls/Button'
import { useTheme } from '../layer'
import { iconSize } from '../theme/tokens'

/** Synchronises now; nothing without an account to synchronise with. */
export function RefreshButton({ testID, compact = false }: { testID?: string; compact?: boolean }) {
  const { t } = useTranslation()
  const { color } = useTheme()
  const available = useRefreshAvailable()
  const running = useStore(refreshPhase).kind === 'running'
  if (!available) return null
  return (
    <Button
      testID={testID}
      variant="tonal"
      density={compact ? 'compact' : undefined}
      icon={<RefreshCw size={iconSize.md} color={color} />}
      busy={running}
      onPress={requestSync}
      aria-label={running ? t('sync.refresh.buttonBusy') : t('sync.refresh.buttonA11y')}
    >
      {running ? t('sync.refresh.buttonBusy') : t('sync.refresh.button')}
    </Button>
  )
}
