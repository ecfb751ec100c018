import type { BottomTabBarProps } from 'expo-router/js-tabs'
import type { ReactNode } from 'react'
import { useTranslation } from '@/i18n'
import { BRAND_HEADING } from '@/platform/buildSettings'
import { TAB_NAMES, type TabName } from '@/platform/screens'
import { AppText } from '@/ui'
import { pressA11y } from '@/ui/a11y/pressA11y'
import { ChoiceGroup } from '@/ui/controls/ChoiceGroup'
import { Box, Press, type PressProps, Row, useTheme } from '@/ui/layer'
import { borderWidth } from '@/ui/theme/tokens'
import { open } from '../navigation/moves'
import { TAB_TITLE_KEY, tabHref } from '../navigation/tabPaths'
import { pressTab } from './NavBar'
import { TabIcon } from './TabIcon'

// The column that takes the tab bar's place in wide browser windows.

function SideNavFrame({ children }: { children: ReactNode }) {
  return (
    <Box role="navigation">
      <ChoiceGroup
        testID="side-nav"
        role="tablist"
        aria-orientation="vertical"
        flex={1}
        width="$sideNav"
        bg="$background"
        px="$sm"
        paddingTop="$lg"
        gap="$xs"
        style={{ borderRightWidth: borderWidth.hairline }}
        borderColor="$hairline"
      >
        <AppText
          size="$titleS"
          color="$brandText"
          px="$md"
          paddingTop="$xs"
          paddingBottom="$md"
          numberOfLines={1}
        >
          {BRAND_HEADING}
        </AppText>
        {children}
      </ChoiceGroup>
    </Box>
  )
}

/** Makes an element a link of the page, so that it can be opened in a browser tab of its own. */
const pageLink = (href: string): object => ({ href })

/** Whether a click asks the browser for another tab or window; it then follows the link itself. */
const opensElsewhere = ({ ctrlKey, metaKey, shiftKey }: MouseEvent) =>
  ctrlKey || metaKey || shiftKey

function SideNavItem({
  name,
  title,
  focused,
  onSelect,
}: {
  name: TabName
  title: string
  focused: boolean
  onSelect: () => void
}) {
  const theme = useTheme()
  const press: PressProps['onPress'] = (event) => {
    // The keyboard's press has no event.
    const click: unknown = event?.nativeEvent
    if (click instanceof MouseEvent && opensElsewhere(click)) return
    event?.preventDefault()
    onSelect()
  }
  return (
    <Press
      testID={`side-nav-${name}`}
      borderRadius="$pill"
      onPress={press}
      {...pressA11y(press, 'tab', { selected: focused, label: title })}
      {...pageLink(tabHref(name))}
    >
      <Row
        testID={`side-nav-${name}-${focused ? 'active' : 'item'}`}
        minHeight="$chip"
        px="$md"
        gap="$sm"
        alignItems="center"
        borderRadius="$pill"
        bg={focused ? '$brandTint' : '$transparent'}
      >
        <TabIcon name={name} color={focused ? theme.color : theme.textSecondary} />
        <AppText size="$bodyS" fontWeight={focused ? '600' : undefined} numberOfLines={1}>
          {title}
        </AppText>
      </Row>
    </Press>
  )
}

function TabColumn({
  active,
  onSelect,
}: {
  active: TabName | null
  onSelect: (tab: TabName) => void
}) {
  const { t } = useTranslation()
  return (
    <SideNavFrame>
      {TAB_NAMES.map((name) => (
        <SideNavItem
          key={name}
          name={name}
          title={t(TAB_TITLE_KEY[name])}
          focused={name === active}
          onSelect={() => onSelect(name)}
        />
      ))}
    </SideNavFrame>
  )
}

/** The column as the bar of the tab navigator, whose tabs are declared in the same order. */
export function SideNav(props: BottomTabBarProps) {
  return (
    <TabColumn
      active={TAB_NAMES[props.state.index] ?? null}
      onSelect={(tab) => pressTab(props, TAB_NAMES.indexOf(tab))}
    />
  )
}

/** The column beside a stack route; a form with unsaved input asks before it is left. */
export function RouteSideNav({ active }: { active: TabName | null }) {
  return <TabColumn active={active} onSelect={(tab) => open(tabHref(tab))} />
}
