import { useTranslation } from '@/i18n'
import { AppText } from '../text/AppText'

/** Tells that damaged records were left out of the figures beside it. */
export function ExcludedRowsNote({ count }: { count: number }) {
  const { t } = useTranslation()
  if (count <= 0) return null
  return (
    <AppText testID="excluded-rows-note" size="$bodyS" color="$warningText">
      {t('state.excluded', { count })}
    </AppText>
  )
}
