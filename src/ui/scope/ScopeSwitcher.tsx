import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { useTranslation } from '@/i18n'
import { SegmentedControl } from '../controls/SegmentedControl'
import { Box } from '../layer'
import { useWideWeb } from '../theme/useWideWeb'
import { switchScope } from './switchScope'
import { type SpaceView, useSpaceView } from './useSpaceView'

interface SwitcherProps {
  /** The screen's own view; without it the switcher looks for itself. */
  view?: SpaceView | undefined
}

/** Flips between the personal and the shared budget; nothing without a shared one. */
export function ScopeSwitcher({ view }: SwitcherProps) {
  return view ? <Switcher view={view} /> : <OwnSwitcher />
}

function OwnSwitcher() {
  return <Switcher view={useSpaceView()} />
}

const PERSONAL = 'personal'

function Switcher({ view }: { view: SpaceView }) {
  const { t } = useTranslation()
  const compact = useWideWeb()
  const { scope, space } = view
  if (!space) return null
  return (
    <Box testID="scope-switcher">
      <SegmentedControl
        items={[
          { value: PERSONAL, label: t('space.segmentPersonal'), testID: 'scope-personal' },
          { value: space.id, label: space.name, testID: 'scope-space', long: true },
        ]}
        value={scope.kind === 'personal' ? PERSONAL : scope.spaceId}
        onChange={(value) =>
          value === PERSONAL
            ? switchScope(PERSONAL_SCOPE)
            : switchScope({ kind: 'space', spaceId: space.id }, space.name)
        }
        compact={compact}
        dense={compact}
      />
    </Box>
  )
}
