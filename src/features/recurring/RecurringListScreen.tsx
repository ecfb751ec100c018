import { activeScope } from '@/data/scope/scope'
import { useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import { openNewRecurring } from '@/shell/navigation/recurring'
import { ListScreen } from '@/shell/pages/ListScreen'
import { AppText } from '@/ui'
import { ExcludedRowsNote } from '@/ui/states/ExcludedRowsNote'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { PlannedContributions } from './PlannedContributions'
import { RecurringGroups } from './RecurringGroups'
import { useRecurringList } from './useRecurringList'

/** What repeats in the active scope, and what of it waits to be confirmed. */
export function RecurringListScreen() {
  const { t } = useTranslation()
  const scope = useStore(activeScope)
  const wide = useWideWeb()
  return (
    <ListScreen
      name="recurring"
      headerID="recurring-header"
      title={t('recurring.title')}
      add={{ label: t('form.add'), onPress: openNewRecurring }}
      load={useRecurringList(scope)}
    >
      {({ groups, excluded }) => (
        <>
          <ExcludedRowsNote count={excluded} />
          {!wide && scope.kind === 'space' && <PlannedContributions spaceId={scope.spaceId} />}
          {groups.length > 0 ? (
            <RecurringGroups groups={groups} />
          ) : (
            <AppText color="$textSecondary">{t('recurring.empty')}</AppText>
          )}
        </>
      )}
    </ListScreen>
  )
}
