import { usePathname } from 'expo-router'
import { Tabs } from 'expo-router/js-tabs'
import Plus from 'lucide-react-native/icons/plus'
import { enableScreens } from 'react-native-screens'
import { formatDate, localMonthOf, useDateFormatPrefs, useToday, useTranslation } from '@/i18n'
import { TAB_NAMES, type TabName } from '@/platform/screens'
import { Button, iconSize, TopBar } from '@/ui'
import { Box, useTheme } from '@/ui/layer'
import { useBarsAway } from '@/ui/page/keyboard'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { FAB_TEST_ID, TAB_TITLE_KEY, tabHref } from '../navigation/tabPaths'
import { openNewTransaction } from '../navigation/transactions'
import { Fab } from './Fab'
import { NavBar } from './NavBar'
import { SideNav } from './SideNav'
import { TabIcon } from './TabIcon'

// Else a browser only covers the other tabs, where the keyboard still finds their buttons.
enableScreens()

/** What stands at the top of each tab; home tells the month. */
function useHeaderTitles(): Record<TabName, string> {
  const { t } = useTranslation()
  const { start } = localMonthOf(useToday())
  return {
    index: formatDate(start, 'month', useDateFormatPrefs()),
    transactions: t('nav.transactions'),
    quick: t('quick.title'),
    budget: t('nav.budget'),
    more: t('nav.more'),
  }
}

/** The add button of the wide layout, at the end of a tab's header. */
function HeaderAdd({ testID }: { testID: string }) {
  const { t } = useTranslation()
  const { onBrandFill } = useTheme()
  return (
    <Button
      testID={testID}
      density="dense"
      icon={<Plus size={iconSize.md} color={onBrandFill} />}
      onPress={openNewTransaction}
    >
      {t('form.add')}
    </Button>
  )
}

/** The five tabs with their headers, and the bar that leads from one to the other. */
export function TabsLayout() {
  const { t } = useTranslation()
  const wide = useWideWeb()
  const headers = useHeaderTitles()
  // The path of the route on top: a screen that covers the tabs hides their add button.
  const fab = FAB_TEST_ID[usePathname()]
  const barsAway = useBarsAway()

  return (
    <Box testID="tabs-root" flex={1} bg="$background">
      <Tabs
        tabBar={(props) => (wide ? <SideNav {...props} /> : <NavBar {...props} />)}
        screenOptions={{ tabBarPosition: wide ? 'left' : 'bottom' }}
      >
        {TAB_NAMES.map((name) => {
          const add = FAB_TEST_ID[tabHref(name)]
          return (
            <Tabs.Screen
              key={name}
              name={name}
              options={{
                title: t(TAB_TITLE_KEY[name]),
                header: () => (
                  <TopBar
                    title={headers[name]}
                    wide={wide}
                    trailing={wide && add && <HeaderAdd testID={add} />}
                  />
                ),
                tabBarIcon: ({ color }) => <TabIcon name={name} color={color} />,
              }}
            />
          )
        })}
      </Tabs>
      {fab && !wide && !barsAway && (
        <Fab label={t('form.add')} testID={fab} onPress={openNewTransaction} />
      )}
    </Box>
  )
}
