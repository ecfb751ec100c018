import { useState } from 'react'
import {
  createQuickQuery,
  softDeleteQuickQuery,
  updateQuickQuery,
} from '@/data/access/quickQueries'
import type { CategoryRecord, QuickQueryRecord } from '@/data/schema/records'
import { useTranslation } from '@/i18n'
import { changedFields } from '@/shell/leaving/formChanges'
import { Button, Chip, Field, MoneyField, NotFoundState, Notice, Sheet } from '@/ui'
import { CategoryPicker } from '@/ui/choices/CategoryPicker'
import { Buttons } from '@/ui/controls/Buttons'
import { FormBlock } from '@/ui/fields/FormBlock'
import { formatMinorForInput } from '@/ui/fields/moneyInput'
import { amountFaultText, parseAmount } from '@/ui/fields/typedAmount'
import { useSaving } from '@/ui/fields/useSaving'
import { Box, Row } from '@/ui/layer'

/** The sheet that makes, changes or deletes a saved check. */
export function QuickQueryForm({
  existing,
  gone,
  categories,
  mainCurrency,
  onClose,
}: {
  /** None for a new check. */
  existing?: QuickQueryRecord | undefined
  /** It has been deleted since. */
  gone: boolean
  categories: readonly CategoryRecord[]
  mainCurrency: string
  onClose: () => void
}) {
  const { t, locale } = useTranslation()
  const [amount, setAmount] = useState(
    existing ? formatMinorForInput(existing.amount, existing.currency, locale) : '',
  )
  const [label, setLabel] = useState(existing?.label ?? '')
  const [categoryId, setCategoryId] = useState(existing?.categoryId ?? null)
  const saving = useSaving(onClose, t('quick.saveFailed'))
  const currency = existing?.currency ?? mainCurrency

  const save = () => {
    // Whatever a check was saved in before, from now on its number means the main currency.
    const typed = parseAmount(amount, mainCurrency)
    if (!typed.ok) return saving.refuse(amountFaultText(typed, t))
    const fields = {
      label: label.trim() || null,
      amount: typed.amount,
      currency: mainCurrency,
      categoryId,
    }
    return saving.save(() =>
      existing
        ? updateQuickQuery(existing.id, changedFields(existing, fields, ['amount', 'currency']))
        : createQuickQuery(fields),
    )
  }

  const title = t(existing ? 'quick.editTitle' : 'quick.createTitle')
  // Deleted here, it is gone before the sheet has closed.
  if (gone && !saving.busy) {
    return (
      <Sheet testID="quick-form" title={title} onClose={onClose}>
        <NotFoundState />
      </Sheet>
    )
  }
  return (
    <Sheet
      testID="quick-form"
      title={title}
      onClose={onClose}
      footer={
        <Buttons>
          <Button testID="quick-save" onPress={save}>
            {t('form.save')}
          </Button>
          <Button variant="tonal" onPress={onClose}>
            {t('common.cancel')}
          </Button>
          {existing && (
            <Button
              testID="quick-delete"
              variant="danger"
              onPress={() => saving.save(() => softDeleteQuickQuery(existing.id))}
            >
              {t('quick.delete')}
            </Button>
          )}
        </Buttons>
      }
    >
      <Box px="$lg" paddingBottom="$lg" gap="$lg">
        <MoneyField
          testID="quick-amount"
          label={t('quick.amount', { currency })}
          currency={mainCurrency}
          fontSize="$moneyL"
          placeholder="0"
          autoFocus={!existing}
          value={amount}
          onChangeValue={(text) => {
            setAmount(text)
            saving.forget()
          }}
          onSubmitEditing={save}
          error={saving.errorAt()}
        />
        {currency !== mainCurrency && (
          <Notice
            testID="quick-currency-mismatch"
            tone="warning"
            text={t('quick.currencyMismatch', { preset: currency, main: mainCurrency })}
          />
        )}
        <Field
          testID="quick-label"
          label={t('quick.label')}
          placeholder={t('quick.labelPlaceholder')}
          value={label}
          onChangeText={setLabel}
          onSubmitEditing={save}
        />
        <FormBlock title={t('quick.category')}>
          <Row>
            <Chip
              testID="quick-category-any"
              label={t('quick.categoryAny')}
              selected={categoryId === null}
              onPress={() => setCategoryId(null)}
            />
          </Row>
          <CategoryPicker categories={categories} value={categoryId} onChange={setCategoryId} />
        </FormBlock>
      </Box>
    </Sheet>
  )
}
