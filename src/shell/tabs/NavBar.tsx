import type { BottomTabBarProps } from 'expo-router/js-tabs'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { pressA11y } from '@/ui/a11y/pressA11y'
import { ChoiceGroup } from '@/ui/controls/ChoiceGroup'
import { Box, INNER_RING, Press, useTheme } from '@/ui/layer'
import { ZoomIn } from '@/ui/layers/motion'
import { setNavBarHeight } from '@/ui/page/dockMetrics'
import { useBarsAway } from '@/ui/page/keyboard'
import { FittedText } from '@/ui/text/FittedText'
import { borderWidth, iconSize } from '@/ui/theme/tokens'

const FILL = { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 } as const

/** What a press on a tab does in either navigation bar: nothing more on the tab already shown. */
export function pressTab({ state, navigation }: BottomTabBarProps, index: number): void {
  const route = state.routes[index]
  if (!route) return
  const event = navigation.emit({ type: 'tabPress', target: route.key, canPreventDefault: true })
  if (index !== state.index && !event.defaultPrevented) {
    navigation.navigate(route.name, route.params)
  }
}

/** The tab bar along the bottom of the screen. */
export function NavBar(props: BottomTabBarProps) {
  const { state, descriptors } = props
  const { bottom } = useSafeAreaInsets()
  const theme = useTheme()
  return (
    <ChoiceGroup
      testID="nav-bar"
      display={useBarsAway() ? 'none' : 'flex'}
      role="tablist"
      flexDirection="row"
      bg="$surface"
      borderTopWidth={borderWidth.hairline}
      borderTopColor="$hairline"
      paddingBottom={bottom}
      onLayout={({ nativeEvent: { layout } }) =>
        setNavBarHeight(Math.max(0, layout.height - bottom - borderWidth.hairline))
      }
    >
      {state.routes.map(({ key, name }, index) => {
        const focused = index === state.index
        const { title = name, tabBarIcon } = descriptors[key]?.options ?? {}
        const press = () => pressTab(props, index)
        return (
          <Press
            key={key}
            testID={`nav-${name}`}
            flex={1}
            alignItems="center"
            gap="$xs"
            py="$sm"
            borderRadius="$control"
            focusStyle={INNER_RING}
            onPress={press}
            {...pressA11y(press, 'tab', { selected: focused, label: title })}
          >
            <Box width="$pillW" height="$pillH" alignItems="center" justifyContent="center">
              {focused && (
                <ZoomIn style={FILL}>
                  <Box testID={`nav-${name}-pill`} flex={1} borderRadius="$pill" bg="$brandTint" />
                </ZoomIn>
              )}
              <Box testID={`nav-${name}-icon`}>
                {tabBarIcon?.({
                  focused,
                  color: focused ? theme.brand : theme.textSecondary,
                  size: iconSize.nav,
                })}
              </Box>
            </Box>
            <FittedText size="$label" color={focused ? '$color' : '$textSecondary'}>
              {title}
            </FittedText>
          </Press>
        )
      })}
    </ChoiceGroup>
  )
}
