import { usePathname, useSegments } from 'expo-router'
import { type ReactNode, useLayoutEffect, useState } from 'react'
import type { TabName } from '@/platform/screens'
import { Box, Row } from '@/ui/layer'
import type { ColorScheme } from '@/ui/theme/themePreference'
import { controlSize } from '@/ui/theme/tokens'
import { stackLayout, WebDense, WideFrameContext } from '@/ui/theme/wide'
import { InstallBanner, IosInstallHint, StaleBuildBar } from '../dock/buildBanners'
import { ClockSkewBar, SignedOutBar } from '../dock/noticeBars'
import { StatusDock } from '../dock/StatusDock'
import { SyncStatusBar } from '../dock/SyncStatusBar'
import { useOfflineFiles } from '../dock/staleBuild'
import { noteFront } from '../navigation/moves'
import { isTabPath, tabOfPath, wideRoute } from '../navigation/tabPaths'
import { RejectionsBar } from '../rejections/RejectionsBar'
import { RouteSideNav } from '../tabs/SideNav'

/** The tab that the user stood on last. */
function useLastTab(path: string): TabName | null {
  const tab = tabOfPath(path)
  const [last, setLast] = useState(tab)
  if (tab !== null && tab !== last) setLast(tab)
  return tab ?? last
}

/**
 * The frame around the route stack. In the wide layout the side navigation stands beside a stack
 * route, whose content gets the padding that centres its column; elsewhere it adds nothing.
 */
export function RootStackFrame({
  wide,
  windowWidth,
  scheme,
  children,
}: {
  wide: boolean
  windowWidth: number
  scheme: ColorScheme
  children: (pad: number) => ReactNode
}) {
  const path = usePathname()
  useLayoutEffect(() => noteFront(path), [path])
  const top: string | undefined = useSegments()[0]
  const route = wideRoute(path, useLastTab(path))
  const { on, navTab, pad } = stackLayout({ wide, top, route, windowWidth })
  const nav = wide && (top === '(tabs)' || navTab !== null)
  return (
    <WideFrameContext value={{ nav, edge: on ? { pad, scheme } : null }}>
      <Row flex={1}>
        {navTab && <RouteSideNav active={navTab} />}
        <Box flex={1} role="main">
          <WebDense on={on}>{children(on ? pad : 0)}</WebDense>
        </Box>
      </Row>
    </WideFrameContext>
  )
}

/** The status dock of the app proper. */
export function RootStatusDock() {
  useOfflineFiles()
  const path = usePathname()
  const { tab, width } = wideRoute(path)
  return (
    <StatusDock
      onTabs={isTabPath(path)}
      stackNav={tab !== null}
      stackColumn={width === 'content' ? controlSize.contentMax : controlSize.formMax}
    >
      <SyncStatusBar />
      <SignedOutBar />
      <ClockSkewBar />
      <RejectionsBar />
      <StaleBuildBar />
      <InstallBanner />
      <IosInstallHint />
    </StatusDock>
  )
}

/** The status dock under a gate: an outdated version has to be told also there. */
export function GateStatusDock() {
  return (
    <StatusDock onTabs={false}>
      <StaleBuildBar />
    </StatusDock>
  )
}
