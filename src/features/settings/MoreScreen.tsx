import Download from 'lucide-react-native/icons/download'
import ExternalLink from 'lucide-react-native/icons/external-link'
import { userSettingsQuery } from '@/data/access/settings'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import type { UserSettingsRecord } from '@/data/schema/records'
import { useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import { currentSession, useSignInMethodsEntry } from '@/services'
import { runInstall, useInstallOffer } from '@/shell/dock/installOffer'
import { openEraseAccount, openErasePersonalData } from '@/shell/navigation/deletion'
import { openRatesAttribution } from '@/shell/navigation/fxRates'
import { openPrivacyPolicy } from '@/shell/navigation/legal'
import { Card, SectionHeader } from '@/ui'
import { Box, Row } from '@/ui/layer'
import { showAlert } from '@/ui/layers/alert'
import { RowDivider } from '@/ui/lists/DayList'
import { LinkRow, RowsCard } from '@/ui/lists/LinkRow'
import { TabScroll } from '@/ui/page/scroll'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { WebDense } from '@/ui/theme/wide'
import { AccountCard } from './AccountCard'
import { FormatSettings } from './FormatSettings'
import { MainCurrency } from './MainCurrency'
import { moreRows } from './moreRows'
import { PrivacySettings } from './PrivacySettings'
import { ThemeSetting } from './ThemeSetting'

/** The More tab: the account, the way to all other screens, and the settings. */
export function MoreScreen() {
  const wide = useWideWeb()
  const Layout = wide ? WideMore : PhoneMore
  const load = useScopedQuery(userSettingsQuery)
  const session = useStore(currentSession)
  return (
    <TabScroll>
      <Layout
        settings={load.status === 'ready' ? load.value[0] : undefined}
        userId={session?.userId ?? null}
      />
    </TabScroll>
  )
}

type More = { settings: UserSettingsRecord | undefined; userId: string | null }

function PhoneMore({ settings, userId }: More) {
  return (
    <Box p="$lg" gap="$lg">
      <AccountCard />
      <ScreensCard userId={userId} />
      <InstallCard />
      <MainCurrency settings={settings} />
      <FormatSettings settings={settings} />
      <ThemeSetting />
      {userId && <DeletionCard />}
      <PrivacySettings />
      <AboutCard />
    </Box>
  )
}

function WideMore({ settings, userId }: More) {
  return (
    <WebDense on>
      <Row testID="more-wide-parts" p="$lg" gap="$lg" alignItems="flex-start">
        <Box flex={1} gap="$lg">
          <AccountCard />
          <ScreensCard userId={userId} />
          <InstallCard />
          {userId && <DeletionCard />}
          <AboutCard />
        </Box>
        <Card testID="more-settings-card" flex={1} gap="$lg">
          <MainCurrency settings={settings} />
          <RowDivider />
          <FormatSettings settings={settings} />
          <RowDivider />
          <ThemeSetting />
          <RowDivider />
          <PrivacySettings />
        </Card>
      </Row>
    </WebDense>
  )
}

function ScreensCard({ userId }: Pick<More, 'userId'>) {
  const { t } = useTranslation()
  const hasSignInMethods = useSignInMethodsEntry(userId)
  return (
    <RowsCard>
      {moreRows({ signedIn: userId !== null, hasSignInMethods }).map(({ title, testID, open }) => (
        <LinkRow key={testID} testID={testID} title={t(title)} onPress={open} />
      ))}
    </RowsCard>
  )
}

/** Only browsers offer to install the app. */
function InstallCard() {
  const { t } = useTranslation()
  const offer = useInstallOffer()
  if (offer === 'none') return null
  const tellHow = () =>
    showAlert(t('pwa.iosHint.title'), t('pwa.iosHint.detail'), [
      { text: t('common.close'), style: 'cancel' },
    ])
  return (
    <RowsCard>
      <LinkRow
        testID="more-install"
        title={t('pwa.install.title')}
        glyph={offer === 'play' ? ExternalLink : Download}
        onPress={offer === 'ios-hint' ? tellHow : runInstall}
      />
    </RowsCard>
  )
}

function DeletionCard() {
  const { t } = useTranslation()
  return (
    <RowsCard>
      <LinkRow
        testID="more-erase-personal"
        title={t('deletion.personal.entry')}
        onPress={openErasePersonalData}
      />
      <LinkRow
        testID="more-erase-account"
        title={t('deletion.account.entry')}
        onPress={openEraseAccount}
      />
    </RowsCard>
  )
}

function AboutCard() {
  const { t, language } = useTranslation()
  return (
    <Box gap="$sm">
      <SectionHeader title={t('fx.about')} />
      <RowsCard>
        <LinkRow
          testID="more-privacy"
          title={t('legal.privacyPolicy')}
          glyph={ExternalLink}
          onPress={() => openPrivacyPolicy(language)}
        />
        <LinkRow
          testID="more-about-rates"
          title={t('fx.attribution')}
          glyph={ExternalLink}
          onPress={openRatesAttribution}
        />
      </RowsCard>
    </Box>
  )
}
