import X from 'lucide-react-native/icons/x'
import { useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import { clientOutdated } from '@/services'
import { pressA11y } from '@/ui/a11y/pressA11y'
import { Box, Press, Row, useTheme } from '@/ui/layer'
import { iconSize } from '@/ui/theme/tokens'
import {
  dismissInstallBanner,
  dismissIosHint,
  runInstall,
  useInstallBannerShown,
  useInstallOffer,
  useIosHintShown,
} from './installOffer'
import { STATUS_FILL, STATUS_INK_ROLE, StatusBanner, type StatusBannerProps } from './StatusBanner'
import { reloadToLatestBuild, useStaleBuild } from './staleBuild'

/** A status banner with a close button at its end. */
function DismissibleBanner({
  onDismiss,
  ...banner
}: Omit<StatusBannerProps, 'tone'> & { onDismiss: () => void }) {
  const { t } = useTranslation()
  const theme = useTheme()
  const { testID, hidden } = banner
  return (
    <Row
      testID={`${testID}-row`}
      alignItems="center"
      overflow="hidden"
      bg={hidden ? '$transparent' : STATUS_FILL.neutral}
      height={hidden ? 0 : 'auto'}
    >
      <Box flex={1}>
        <StatusBanner tone="neutral" {...banner} />
      </Box>
      <Press
        testID={`${testID}-dismiss`}
        display={hidden ? 'none' : 'flex'}
        p="$sm"
        marginRight="$sm"
        borderRadius="$pill"
        hitSlop={8}
        pressStyle={{ opacity: 0.6 }}
        onPress={onDismiss}
        {...pressA11y(onDismiss, 'button', { label: t('pwa.dismiss') })}
      >
        <X size={iconSize.md} color={theme[STATUS_INK_ROLE.neutral]} />
      </Press>
    </Row>
  )
}

/** Offers to install the web app. */
export function InstallBanner() {
  const { t } = useTranslation()
  const detail = useInstallOffer() === 'play' ? 'pwa.install.detailPlay' : 'pwa.install.detail'
  return (
    <DismissibleBanner
      testID="install-banner"
      hidden={!useInstallBannerShown()}
      title={t('pwa.install.title')}
      detail={t(detail)}
      onPress={runInstall}
      onDismiss={dismissInstallBanner}
    />
  )
}

/** Tells how an iPhone or iPad puts the web app on its Home Screen. */
export function IosInstallHint() {
  const { t } = useTranslation()
  return (
    <DismissibleBanner
      testID="ios-install-hint"
      hidden={!useIosHintShown()}
      title={t('pwa.iosHint.title')}
      detail={t('pwa.iosHint.detail')}
      onDismiss={dismissIosHint}
    />
  )
}

/** Tells that a newer version waits, or that the service no longer speaks with this one. */
export function StaleBuildBar() {
  const { t } = useTranslation()
  const stale = useStaleBuild()
  const outdated = useStore(clientOutdated)
  return (
    <StatusBanner
      testID="stale-build-bar"
      tone="warning"
      hidden={!stale && !outdated}
      title={t(outdated ? 'sync.clientOutdated.title' : 'sync.staleBuild.title')}
      detail={t(outdated ? 'sync.clientOutdated.action' : 'sync.staleBuild.action')}
      onPress={reloadToLatestBuild}
    />
  )
}
