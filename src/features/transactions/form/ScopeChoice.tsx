import { PERSONAL_SCOPE, type Scope } from '@/data/scope/scope'
import { useTranslation } from '@/i18n'
import { AppText, SegmentedControl } from '@/ui'
import { Box } from '@/ui/layer'
import type { Subject } from './entry'
import type { FormScope } from './useFormScope'

/** Whose budget the transaction belongs to, for users who share one. */
export function ScopeChoice({
  subject,
  formScope: { scope, space, switchable },
  onChoose,
}: {
  subject: Subject
  formScope: FormScope
  onChoose: (scope: Scope) => void
}) {
  const { t } = useTranslation()
  if (!space) return null
  const toPersonal = t('space.txToPersonal')
  const toSpace = t('space.txToSpace', { space: space.name })
  if (!switchable) {
    // A new transaction shows its budget only where there is a choice.
    if (subject.kind === 'new') return null
    return (
      <AppText testID="tx-scope-label" size="$bodyS" color="$textSecondary">
        {scope.kind === 'space' ? toSpace : toPersonal}
      </AppText>
    )
  }
  return (
    <Box gap="$sm">
      <SegmentedControl
        items={[
          { value: 'personal', label: toPersonal, testID: 'tx-scope-personal' },
          { value: 'space', label: toSpace, testID: 'tx-scope-space', long: true },
        ]}
        value={scope.kind}
        onChange={(kind) =>
          onChoose(kind === 'personal' ? PERSONAL_SCOPE : { kind: 'space', spaceId: space.id })
        }
      />
      {subject.kind === 'edit' && subject.row.recurringId !== null && (
        <AppText testID="tx-scope-recurring" size="$bodyS" color="$textSecondary">
          {t('space.txMoveRecurring')}
        </AppText>
      )}
    </Box>
  )
}
