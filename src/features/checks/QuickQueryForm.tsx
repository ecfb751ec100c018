import { useRef, useState } from 'react'
import type { ScrollView } from 'react-native'
import {
  createQuickQuery,
  softDeleteQuickQuery,
  updateQuickQuery,
} from '@/data/access/quickQueries'
import type { CategoryRecord, QuickQueryRecord } from '@/data/schema/records'
import { type DateLocale, useTranslation } from '@/i18n'
import { AppText, Button, Chip, Field, MoneyField, Notice, Sheet } from '@/ui'
import { CategoryPicker } from '@/ui/choices/CategoryPicker'
import { formatMinorForInput } from '@/ui/fields/moneyInput'
import { amountFaultText, parseAmount } from '@/ui/fields/typedAmount'
import { Box, Row } from '@/ui/layer'

/** The sheet that makes, changes or deletes a saved check. */
export function QuickQueryForm({
  existing,
  categories,
  mainCurrency,
  locale,
  onClose,
}: {
  /** None for a new check. */
  existing?: QuickQueryRecord | undefined
  categories: readonly CategoryRecord[]
  mainCurrency: string
  locale: DateLocale
  onClose: () => void
}) {
  const { t } = useTranslation()
  const [amount, setAmount] = useState(
    existing ? formatMinorForInput(existing.amount, existing.currency, locale) : '',
  )
  const [label, setLabel] = useState(existing?.label ?? '')
  const [categoryId, setCategoryId] = useState(existing?.categoryId ?? null)
  const [error, setError] = useState<string>()
  const form = useRef<ScrollView>(null)
  const currency = existing?.currency ?? mainCurrency

  // The message stands at the top, the buttons below a list of any length.
  const refuse = (message: string) => {
    setError(message)
    form.current?.scrollTo({ y: 0 })
  }

  const closeAfter = async (write: Promise<unknown>) => {
    try {
      await write
      onClose()
    } catch {
      refuse(t('quick.saveFailed'))
    }
  }

  const save = async () => {
    // Whatever a check was saved in before, from now on its number means the main currency.
    const typed = parseAmount(amount, mainCurrency)
    if (!typed.ok) return refuse(amountFaultText(typed, t))
    const fields = {
      label: label.trim() || null,
      amount: typed.amount,
      currency: mainCurrency,
      categoryId,
    }
    await closeAfter(existing ? updateQuickQuery(existing.id, fields) : createQuickQuery(fields))
  }

  return (
    <Sheet
      testID="quick-form"
      title={t(existing ? 'quick.editTitle' : 'quick.createTitle')}
      onClose={onClose}
      bodyRef={form}
      footer={
        <>
          <Button testID="quick-save" onPress={save}>
            {t('form.save')}
          </Button>
          <Row gap="$sm">
            {existing && (
              <Button
                testID="quick-delete"
                variant="danger"
                flex={1}
                onPress={() => closeAfter(softDeleteQuickQuery(existing.id))}
              >
                {t('quick.delete')}
              </Button>
            )}
            <Button variant="tonal" flex={1} onPress={onClose}>
              {t('common.cancel')}
            </Button>
          </Row>
        </>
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
            setError(undefined)
          }}
          onSubmitEditing={save}
          error={error}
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
        <Box gap="$sm">
          <AppText size="$label" color="$textSecondary">
            {t('quick.category')}
          </AppText>
          <Row>
            <Chip
              testID="quick-category-any"
              label={t('quick.categoryAny')}
              selected={categoryId === null}
              onPress={() => setCategoryId(null)}
            />
          </Row>
          <CategoryPicker categories={categories} value={categoryId} onChange={setCategoryId} />
        </Box>
      </Box>
    </Sheet>
  )
}
