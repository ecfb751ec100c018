import Plus from 'lucide-react-native/icons/plus'
import type { ReactNode } from 'react'
import type { Load } from '@/data/live/load'
import { Button, iconSize, ScreenHeader } from '@/ui'
import { useTheme } from '@/ui/layer'
import { ListCardSkeleton } from '@/ui/lists/ListCardSkeleton'
import { RefreshButton } from '@/ui/page/RefreshButton'
import { ScopeScreen } from '@/ui/scope/ScopeScreen'
import { useSpaceView } from '@/ui/scope/useSpaceView'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { useCloseScreen } from '../navigation/useCloseScreen'
import { overlayHeaderShown } from './overlays'

/** A screen that lists one kind of record of the active scope, and leads to a new one. */
export function ListScreen<Value>({
  name,
  headerID,
  title,
  add,
  load,
  children,
}: {
  /** Begins the test ids of the frame's parts. */
  name: string
  headerID: string
  title: string
  add: { label: string; onPress: () => void }
  load: Load<Value>
  children: (value: Value) => ReactNode
}) {
  const { onBrandFill } = useTheme()
  const wide = useWideWeb()
  const close = useCloseScreen()
  const onBack = overlayHeaderShown && !wide ? undefined : close
  const actions = (
    <>
      <RefreshButton testID={`${name}-refresh`} compact={wide} />
      <Button
        testID={`${name}-add`}
        icon={<Plus size={iconSize.md} color={onBrandFill} />}
        onPress={add.onPress}
      >
        {add.label}
      </Button>
    </>
  )
  return (
    <ScopeScreen
      name={name}
      view={useSpaceView()}
      load={load}
      skeleton={<ListCardSkeleton />}
      title={<ScreenHeader testID={headerID} title={title} onBack={onBack} />}
      actions={actions}
    >
      {(value) => (
        <>
          {!wide && <ScreenHeader title={title} onBack={onBack} trailing={actions} />}
          {children(value)}
        </>
      )}
    </ScopeScreen>
  )
}
