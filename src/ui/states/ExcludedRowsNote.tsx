import { useTranslation } from '@/i18n'
import { AppText } from '../text/AppText'

/** Tells that damaged records were left out of the figures beside it. */
export function ExcludedRowsNote({ count, centred = false }: { count: number; centred?: boolean }) {
  const { t } = useTranslation()
  if (count <= 0) return null
  return (
    <AppText
      testID="excluded-rows-note"
      size="$bodyS"
      color="$warningText"
      textAlign={centred ? 'center' : 'auto'}
    >
      {t('state.excluded', { count })}
    </AppText>
  )
}
