import type { ReactNode } from 'react'
import { all, type Load } from '@/data/live/load'
import { Box, Row } from '../layer'
import { ScreenSheet } from '../layers/ScreenSheet'
import { TabScroll } from '../page/scroll'
import { QueryState } from '../states/QueryState'
import { useWideWeb } from '../theme/useWideWeb'
import { WebDense } from '../theme/wide'
import { ClosedSpaceNotice } from './ClosedSpaceNotice'
import { ScopeSwitcher } from './ScopeSwitcher'
import type { SpaceView } from './useSpaceView'

interface ScopeScreenProps<Value> {
  /** Begins the test ids of the frame's parts. */
  name: string
  view: SpaceView
  load: Load<Value>
  /** Stands in for the content while that loads, from the first moment on. */
  skeleton: ReactNode
  /** Buttons beside the switcher in the wide layout; phones have them among the content. */
  actions?: ReactNode
  /** The header of a screen that is no tab; in the wide layout it begins the same line. */
  title?: ReactNode
  /** Shows the user's own data whatever the active scope: nobody can lose access to that. */
  personal?: boolean
  /** For content with a scroll view of its own, as a long list has. */
  ownScroll?: boolean
  children: (value: Value) => ReactNode
}

/**
 * A tab of the active scope: the switch between the budgets with the content below it, or what
 * stands in its way. The user can always leave for the other scope.
 */
export function ScopeScreen<Value>(props: ScopeScreenProps<Value>) {
  const { view, personal = false } = props
  if (view.closed && !personal) return <ClosedSpaceNotice closed={view.closed} />
  return (
    <ScreenSheet>
      <Content {...props} />
    </ScreenSheet>
  )
}

function Content<Value>(props: ScopeScreenProps<Value>) {
  const { name, view, skeleton, actions, title, ownScroll = false } = props
  const wide = useWideWeb()
  const load = all(view.load, props.load)
  if (load.status === 'ready' && ownScroll) return props.children(load.value[1])
  if (load.status !== 'ready' && load.status !== 'loading') {
    return (
      <Box testID="scope-loading" flex={1} bg="$background">
        <Box p="$lg" gap="$lg">
          {title}
          <ScopeSwitcher view={view} />
        </Box>
        <QueryState state={load} />
      </Box>
    )
  }

  // The placeholder lies where the content will take its place.
  const content = load.status === 'ready' ? props.children(load.value[1]) : skeleton
  const shownID = wide ? `${name}-wide-parts` : undefined
  const toolbar = (view.space || title || actions) && (
    <Row testID={`${name}-toolbar`} alignItems="center" gap="$sm">
      {title && <Box flex={1}>{title}</Box>}
      <ScopeSwitcher view={view} />
      <Row flex={title ? undefined : 1} alignItems="center" justifyContent="flex-end" gap="$sm">
        {actions}
      </Row>
    </Row>
  )
  return (
    <TabScroll>
      <WebDense on={wide}>
        <Box
          testID={load.status === 'loading' ? 'scope-loading' : shownID}
          p="$lg"
          gap={wide ? '$xl' : '$lg'}
        >
          {wide ? toolbar : <ScopeSwitcher view={view} />}
          {content}
        </Box>
      </WebDense>
    </TabScroll>
  )
}
