/*
 * Loads the categories and lists them in an expense and an income section, each row opening its
 * category. The list screen takes the load state and calls the function below it with the
 * categories. Without any category, one invitation to create the first replaces both sections.
 */
import type { CategoryRecord } from '@/data/schema/records'
import { useCategories } from '@/data/seeding/useCategories'
import { useTranslation } from '@/i18n'
import { openCategory, openNewCategory } from '@/shell/navigation/categories'
import { ListScreen } from '@/shell/pages/ListScreen'
import { AppText, Button } from '@/ui'
import { pressA11y } from '@/ui/a11y/pressA11y'
import { categoryGlyphFor } from '@/ui/choices/categoryIcons'
import { Box, Press } from '@/ui/layer'
import { RowsCard } from '@/ui/lists/LinkRow'
import { Tile } from '@/ui/lists/Tile'

/** The categories of the active scope, archived ones among them. */
export function CategoryListScreen() {
  const { t } = useTranslation()
  // The empty test looks at the whole list: with two income categories and no expenses, both
  // sections appear and the expense one says that it is empty.
  return (
    <ListScreen
      name="categories"
      headerID="categories"
      title={t('categories.title')}
      add={{ label: t('categories.add'), onPress: openNewCategory }}
      load={useCategories()}
    >
      {(categories) => (categories.length === 0 ? <NoCategories /> : <Sections all={categories} />)}
    </ListScreen>
  )
}

function NoCategories() {
  const { t } = useTranslation()
  return (
    <Box alignItems="center" gap="$lg" py="$xxxxl">
      <AppText color="$textSecondary">{t('categories.empty')}</AppText>
      <Button onPress={openNewCategory}>{t('categories.createFirst')}</Button>
    </Box>
  )
}

/**
 * Filtering keeps the order of the loaded list within each section, so sorting is left to the
 * load.
 */
function Sections({ all }: { all: readonly CategoryRecord[] }) {
  const { t } = useTranslation()
  return (
    <>
      <Section
        title={t('categories.sectionExpense')}
        categories={all.filter(({ type }) => type === 'expense')}
      />
      <Section
        title={t('categories.sectionIncome')}
        categories={all.filter(({ type }) => type === 'income')}
      />
    </>
  )
}

/**
 * The title stays when the section is empty, with a line of text in place of the card, so no empty
 * card is drawn.
 */
function Section({ title, categories }: { title: string; categories: readonly CategoryRecord[] }) {
  const { t } = useTranslation()
  return (
    <Box gap="$sm">
      <AppText size="$label" color="$textSecondary" role="heading" aria-level={2}>
        {title}
      </AppText>
      {categories.length === 0 ? (
        <AppText color="$textTertiary">{t('categories.emptySection')}</AppText>
      ) : (
        <RowsCard>
          {categories.map((category) => (
            <CategoryRow key={category.id} category={category} />
          ))}
        </RowsCard>
      )}
    </Box>
  )
}

/**
 * The icon and type together choose the glyph. A long name is cut to one line, which keeps the
 * rows at an even height.
 */
function CategoryRow({ category: { id, name, icon, type } }: { category: CategoryRecord }) {
  // One function for the press and its accessibility props, so that both lead to the same
  // category.
  const open = () => openCategory(id)
  return (
    <Press
      testID={`category-row-${id}`}
      flexDirection="row"
      alignItems="center"
      gap="$md"
      minHeight="$row"
      pressStyle={{ opacity: 0.6 }}
      onPress={open}
      {...pressA11y(open)}
    >
      <Tile icon={categoryGlyphFor(icon, type)} />
      <AppText flex={1} numberOfLines={1}>
        {name}
      </AppText>
    </Press>
  )
}
