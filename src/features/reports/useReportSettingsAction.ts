import Settings from 'lucide-react-native/icons/settings'
import type { ComponentProps } from 'react'
import { useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import { currentSession } from '@/services'
import { openReportSettings } from '@/shell/navigation/report'
import type { ScreenHeader } from '@/ui'

/** The button of a header that leads to the reports by mail, which only an account can have. */
export function useReportSettingsAction(): ComponentProps<typeof ScreenHeader>['action'] {
  const { t } = useTranslation()
  const signedIn = useStore(currentSession) !== null
  if (!signedIn) return undefined
  return {
    testID: 'report-open-settings',
    label: t('reportSettings.title'),
    icon: Settings,
    onPress: openReportSettings,
  }
}
