import Settings from 'lucide-react-native/icons/settings'
import type { ComponentProps } from 'react'
import { useTranslation } from '@/i18n'
import { useSession } from '@/services'
import { openReportSettings } from '@/shell/navigation/report'
import { iconSize, type ScreenHeader } from '@/ui'
import { useTheme } from '@/ui/layer'

/** The button of a header that leads to the reports by mail, which only an account can have. */
export function useReportSettingsAction(): ComponentProps<typeof ScreenHeader>['action'] {
  const { t } = useTranslation()
  const { color } = useTheme()
  const signedIn = useSession() !== null
  if (!signedIn) return undefined
  return {
    testID: 'report-open-settings',
    label: t('reportSettings.title'),
    icon: <Settings size={iconSize.md} color={color} />,
    onPress: openReportSettings,
  }
}
