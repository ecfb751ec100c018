import { useLocalSearchParams } from 'expo-router'
import { useCategories } from '@/data/seeding/useCategories'
import { useTranslation } from '@/i18n'
import { useCloseScreen } from '@/shell/navigation/useCloseScreen'
import { OverlayScreen } from '@/shell/pages/OverlayScreen'
import { OverlayState } from '@/shell/pages/OverlayState'
import { AppText, Button, Card } from '@/ui'
import { CategoryForm } from './CategoryForm'

/** A category of the active scope. */
export function EditCategoryScreen() {
  const { id } = useLocalSearchParams<{ id: string }>()
  const categories = useCategories()
  if (categories.status !== 'ready') return <OverlayState state={categories} />
  const category = categories.value.find((row) => row.id === id)
  return category ? <CategoryForm key={id} category={category} /> : <CategoryNotFound />
}

function CategoryNotFound() {
  const { t } = useTranslation()
  const close = useCloseScreen()
  return (
    <OverlayScreen>
      <Card gap="$md">
        <AppText>{t('categories.notFound')}</AppText>
        <Button variant="tonal" onPress={close}>
          {t('common.cancel')}
        </Button>
      </Card>
    </OverlayScreen>
  )
}
