import Plus from 'lucide-react-native/icons/plus'
import { useTranslation } from '@/i18n'
import { closeScreen } from '@/shell/navigation/closeScreen'
import { openNewRecurring } from '@/shell/navigation/recurring'
import { overlayHeaderShown } from '@/shell/pages/overlays'
import { AppText, Button, ScreenHeader } from '@/ui'
import { useTheme } from '@/ui/layer'
import { ListCardSkeleton } from '@/ui/lists/ListCardSkeleton'
import { RefreshButton } from '@/ui/page/RefreshButton'
import { ScopeScreen } from '@/ui/scope/ScopeScreen'
import { useSpaceView } from '@/ui/scope/useSpaceView'
import { ExcludedRowsNote } from '@/ui/states/ExcludedRowsNote'
import { iconSize } from '@/ui/theme/tokens'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { PlannedContributions } from './PlannedContributions'
import { RecurringGroups } from './RecurringGroups'
import { useRecurringList } from './useRecurringList'

/** What repeats in the active scope, and what of it waits to be confirmed. */
export function RecurringListScreen() {
  const { t } = useTranslation()
  const view = useSpaceView()
  const wide = useWideWeb()
  const title = t('recurring.title')
  const close = () => {
    closeScreen('/recurring')
  }
  return (
    <ScopeScreen
      name="recurring"
      view={view}
      load={useRecurringList(view.scope)}
      skeleton={<ListCardSkeleton />}
      title={<ScreenHeader testID="recurring-header" title={title} onBack={close} />}
      actions={<Actions />}
    >
      {({ groups, excluded }) => (
        <>
          {!wide && (
            <ScreenHeader
              title={title}
              onBack={overlayHeaderShown ? undefined : close}
              trailing={<Actions />}
            />
          )}
          <ExcludedRowsNote count={excluded} />
          {view.scope.kind === 'space' && <PlannedContributions spaceId={view.scope.spaceId} />}
          {groups.length > 0 ? (
            <RecurringGroups groups={groups} />
          ) : (
            <AppText color="$textSecondary">{t('recurring.empty')}</AppText>
          )}
        </>
      )}
    </ScopeScreen>
  )
}

function Actions() {
  const { t } = useTranslation()
  const { onBrandFill } = useTheme()
  return (
    <>
      <RefreshButton testID="recurring-refresh" compact={useWideWeb()} />
      <Button icon={<Plus size={iconSize.md} color={onBrandFill} />} onPress={openNewRecurring}>
        {t('form.add')}
      </Button>
    </>
  )
}
