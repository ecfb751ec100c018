import { useTranslation } from '@/i18n'
import { AppText, Button } from '@/ui'
import { Box } from '@/ui/layer'
import { openHome } from '../navigation/home'

/** Answers a link that leads nowhere. */
export function NotFoundScreen() {
  const { t } = useTranslation()
  return (
    <Box testID="not-found" flex={1} bg="$background" justifyContent="center" gap="$xl" p="$xxl">
      <AppText size="$titleM" role="heading" aria-level={1}>
        {t('notFoundPage.title')}
      </AppText>
      <AppText color="$textSecondary">{t('notFoundPage.body')}</AppText>
      <Button testID="not-found-home" onPress={openHome}>
        {t('notFoundPage.home')}
      </Button>
    </Box>
  )
}
