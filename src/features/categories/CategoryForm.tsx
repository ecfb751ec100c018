/*
 * Edits a copy of a category's values and writes them on save, creating a record when none was
 * given. The values at opening are kept beside the current ones: their difference tells the exit
 * whether something was changed, and gives the patch for an update. A save passes through the
 * check first, and its refusal is shown at the field it names. The type can be chosen only while
 * no lock applies; otherwise a card shows it with the reason.
 */
import { useState } from 'react'
import { CATEGORY_DESCRIPTION_MAX, NAME_MAX } from '@/core'
import { categoryUsesQuery, createCategory, updateCategory } from '@/data/access/categories'
import { useContributionCategoryId } from '@/data/contributions/useContributionCategoryId'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import type { CategoryRecord } from '@/data/schema/records'
import { useTranslation } from '@/i18n'
import { changedFrom } from '@/shell/leaving/formChanges'
import { FormScreen, useFormExit } from '@/shell/pages/FormScreen'
import { AppText, Button, Card, Field } from '@/ui'
import { pressA11y } from '@/ui/a11y/pressA11y'
import { categoryGlyphFor, isCategoryIconName } from '@/ui/choices/categoryIcons'
import { SelectGrid } from '@/ui/choices/SelectGrid'
import { Buttons } from '@/ui/controls/Buttons'
import { FormBlock } from '@/ui/fields/FormBlock'
import { useSaving } from '@/ui/fields/useSaving'
import { Press } from '@/ui/layer'
import { LayerSlot } from '@/ui/layers/layerTurn'
import { Tile } from '@/ui/lists/Tile'
import { CategoryIconPicker } from './CategoryIconPicker'
import {
  CATEGORY_TYPES,
  type CategoryValues,
  categoryPatch,
  checkCategory,
  DEFAULT_CATEGORY_COLOR,
  iconOf,
  typeLock,
  valuesAtOpen,
} from './categoryValues'

/** Makes a category, or changes one. */
export function CategoryForm({ category }: { category?: CategoryRecord }) {
  const { t } = useTranslation()
  // Computed once, on the first render. A later change of the record doesn't move this baseline,
  // so the patch is measured against what the user saw at opening.
  const [atOpen] = useState(() => valuesAtOpen(category))
  const [values, setValues] = useState(atOpen)
  // Called for a new category as well, since hooks can't be skipped; the result is read only when
  // there is a category.
  const uses = useScopedQuery(categoryUsesQuery, category?.id ?? '')
  const contributionCategoryId = useContributionCategoryId()
  // Null leaves the type free. Otherwise this is the translation key of the reason, shown below
  // the type.
  const lock = category ? typeLock(category, uses, contributionCategoryId) : null

  const changed = changedFrom(atOpen, values)
  const exit = useFormExit(changed)
  const saving = useSaving<'name' | 'description'>(exit.close, t('categories.saveFailed'))
  // Merges into the latest values, so that two changes before the next render don't overwrite each
  // other. Typing also drops the outcome of the last attempt to save.
  const change = (fields: Partial<CategoryValues>) => {
    setValues((latest) => ({ ...latest, ...fields }))
    saving.forget()
  }

  const save = () => {
    // An untouched category closes without a check or a write. A new one goes on to the check even
    // when untouched, so that it can't be left by saving nothing.
    if (category && !changed) return exit.close()
    const checked = checkCategory(values, t)
    if (!checked.ok) return saving.refuse(checked.text, checked.place)
    const entry = checked.category
    // The update gets the opening values, the checked entry and whether the type is locked, so the
    // patch can be limited to what may change. Only a new category is given the default colour; an
    // update leaves the colour out of this call.
    return saving.save(
      () =>
        category
          ? updateCategory(category.id, categoryPatch(atOpen, entry, lock !== null))
          : createCategory({ ...entry, color: DEFAULT_CATEGORY_COLOR }),
      { place: 'name' },
    )
  }

  // In the locked card the type is read from the stored record, not from the form's values, so it
  // shows what is really kept.
  return (
    <FormScreen title={t(category ? 'categories.editTitle' : 'categories.newTitle')}>
      <Field
        testID="category-name"
        label={t('categories.name')}
        placeholder={t('categories.namePlaceholder')}
        maxLength={NAME_MAX}
        value={values.name}
        onChangeText={(name) => change({ name })}
        onSubmitEditing={save}
        error={saving.errorAt('name')}
      />
      <Field
        testID="category-description"
        label={t('categories.description')}
        placeholder={t('categories.descriptionPlaceholder')}
        multiline
        numberOfLines={3}
        maxLength={CATEGORY_DESCRIPTION_MAX}
        value={values.description}
        onChangeText={(description) => change({ description })}
        error={saving.errorAt('description')}
      />
      <FormBlock title={t('categories.icon')}>
        <IconRow values={values} onSelect={(icon) => change({ icon })} />
      </FormBlock>
      <FormBlock title={t('categories.typeLabel')}>
        {category && lock ? (
          <Card tone="alt" gap="$xs">
            <AppText>{t(`categories.type.${category.type}`)}</AppText>
            <AppText size="$bodyS" color="$textSecondary">
              {t(lock)}
            </AppText>
          </Card>
        ) : (
          <SelectGrid
            columns={2}
            items={CATEGORY_TYPES.map((id) => ({ id, label: t(`categories.type.${id}`) }))}
            value={values.type}
            onChange={(type) => change({ type })}
          />
        )}
      </FormBlock>
      <Buttons>
        <Button testID="category-save" busy={saving.busy} onPress={save}>
          {t('categories.save')}
        </Button>
        <Button variant="tonal" onPress={exit.cancel}>
          {t('common.cancel')}
        </Button>
      </Buttons>
    </FormScreen>
  )
}

/** The icon with its name, which opens the choice of another. */
function IconRow({
  values,
  onSelect,
}: {
  /**
   * The whole set of values is needed, not just the icon: the icon shown is worked out from them,
   * and the glyph also takes the type.
   */
  values: CategoryValues
  onSelect: (icon: string) => void
}) {
  const { t } = useTranslation()
  const [picking, setPicking] = useState(false)
  const icon = iconOf(values)
  // An icon outside the known names has no translation; the row then shows the glyph alone and is
  // announced by the general icon label.
  const name = isCategoryIconName(icon) ? t(`categoryIcons.names.${icon}`) : null
  // Shared by the press and its accessibility props, so both open the same sheet.
  const pick = () => setPicking(true)
  return (
    <>
      <Press
        testID="category-icon-row"
        flexDirection="row"
        alignItems="center"
        gap="$md"
        minHeight="$touch"
        p="$xs"
        bg="$surface"
        borderRadius="$control"
        pressStyle={{ opacity: 0.6 }}
        onPress={pick}
        {...pressA11y(pick, 'button', {
          label: name ? t('categories.iconRow', { name }) : t('categories.icon'),
        })}
      >
        <Tile icon={categoryGlyphFor(icon, values.type)} />
        {name && <AppText>{name}</AppText>}
      </Press>
      <LayerSlot>
        {picking && (
          <CategoryIconPicker
            value={icon}
            onSelect={(chosen) => {
              // Choosing hands the icon to the form and then closes the sheet. Closing it without
              // a choice leaves the values as they were; nothing is stored until the form is
              // saved.
              onSelect(chosen)
              setPicking(false)
            }}
            onClose={() => setPicking(false)}
          />
        )}
      </LayerSlot>
    </>
  )
}
