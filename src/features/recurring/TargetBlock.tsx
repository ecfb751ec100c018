import { useTranslation } from '@/i18n'
import { AppText } from '@/ui'
import { RadioList } from '@/ui/controls/RadioList'
import { FormBlock } from '@/ui/fields/FormBlock'
import type { SpaceAccount } from './listRows'

/** The space's account that a contribution goes to. */
export function TargetBlock({
  candidates,
  target,
  onChange,
  error,
}: {
  candidates: readonly SpaceAccount[]
  target: SpaceAccount | undefined
  /** Absent where the target can't change any more. */
  onChange: ((id: string) => void) | undefined
  error: string | undefined
}) {
  const { t } = useTranslation()
  const title = t('recurring.space')
  return (
    <FormBlock
      title={target ? `${title}: ${target.spaceName}` : title}
      error={error}
      errorID="recurring-target-error"
    >
      {onChange && candidates.length > 1 ? (
        <RadioList
          items={candidates.map(({ id, name, currency }) => ({
            value: id,
            title: name,
            subtitle: currency,
            testID: `recurring-target-${id}`,
          }))}
          value={target?.id}
          onChange={onChange}
        />
      ) : (
        <AppText testID="recurring-target">
          {target
            ? `${t('recurring.targetAccount')}: ${target.name}, ${target.currency}`
            : t('recurring.spaceUnavailable')}
        </AppText>
      )}
    </FormBlock>
  )
}
