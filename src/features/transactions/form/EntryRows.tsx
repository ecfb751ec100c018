import type { ComponentProps, RefObject } from 'react'
import type { View } from 'react-native'
import type { AccountRecord } from '@/data/schema/records'
import { useTranslation } from '@/i18n'
import { AppText } from '@/ui'
import { CategoryLabel } from '@/ui/choices/CategoryLabel'
import { DateRow } from '@/ui/fields/DateRow'
import { FieldRow } from '@/ui/fields/FieldRow'
import { FormGroup } from '@/ui/fields/FormRow'
import { InlineRow } from '@/ui/fields/InlineRow'
import { formatTypedMoney } from '@/ui/fields/moneyInput'
import { Box } from '@/ui/layer'
import { CurrencyQuestions } from './CurrencyQuestions'
import { isOriginalStale } from './crossCharge'
import { crossText } from './crossText'
import { RateInfo } from './RateInfo'
import { RepeatRow } from './RepeatRow'
import type { Place } from './save'
import type { Panel } from './steps'
import type { EntryForm } from './useEntryForm'

/** All that is known of a transaction; a press on a row lets the user change it. */
export function EntryRows({
  form,
  errorAt,
  shownRow,
  shownRef,
}: {
  form: EntryForm
  errorAt: (place: Place) => string | undefined
  /** The row that has to stay in sight, and where to find it. */
  shownRow: Panel | null
  shownRef: RefObject<View | null>
}) {
  const { t, locale } = useTranslation()
  const { entry, subject, category, cross, transfer } = form
  const rowOf = (panel: Panel) => ({
    ref: shownRow === panel ? shownRef : null,
    active: form.panel === panel,
    onPress: () => form.show(panel),
  })
  return (
    <FormGroup>
      {subject.kind === 'edit' && isOriginalStale(subject.row) && (
        <Box px="$lg" py="$md">
          <AppText testID="tx-original-stale" size="$bodyS" color="$textSecondary">
            {t('tx.originalStale')}
          </AppText>
        </Box>
      )}
      <InlineRow label={t('form.date')}>
        <DateRow
          inline
          withTime
          locale={locale}
          value={entry.date}
          onChange={(date) => form.change({ date })}
        />
      </InlineRow>
      <PanelRow
        {...rowOf('amount')}
        testID="tx-amount"
        label={t('form.amount')}
        value={amountText(form, locale)}
        mono
        error={errorAt('amount')}
      />
      {cross && (
        <PanelRow
          {...rowOf('cross')}
          testID="tx-cross"
          label={t('form.cross.panelTitle', cross)}
          value={crossText(form, t, locale)}
          mono
          wrap
          error={errorAt('cross')}
        />
      )}
      {entry.type !== 'transfer' && (
        <PanelRow
          {...rowOf('category')}
          testID="tx-category"
          label={t('form.category')}
          value={category?.name}
          icon={
            category && (
              <CategoryLabel.Icon
                testID="tx-category-icon"
                icon={category.icon}
                type={category.type}
              />
            )
          }
        />
      )}
      <PanelRow
        {...rowOf('account')}
        testID="tx-account"
        label={t('form.account')}
        value={accountText(form.account)}
        error={errorAt('account')}
      />
      {entry.type === 'transfer' && (
        <PanelRow
          {...rowOf('toAccount')}
          testID="tx-transfer-account"
          label={t('form.toAccount')}
          value={accountText(form.destination)}
          error={errorAt('toAccount')}
        />
      )}
      <RateInfo form={form} />
      {transfer && (
        <PanelRow
          {...rowOf('transferRate')}
          testID="tx-transfer-rate"
          label={t('form.transferRate', transfer)}
          value={entry.transferRate || null}
          mono
          error={errorAt('transferRate')}
        />
      )}
      {form.credited && (
        <InlineRow label={t('form.transferReceives')}>
          <AppText testID="tx-transfer-receives" family="$mono" size="$moneyM">
            {form.credited}
          </AppText>
        </InlineRow>
      )}
      {subject.kind === 'new' && entry.type !== 'transfer' && (
        <InlineRow label={t('form.repeat')}>
          <RepeatRow value={entry.repeat} onChange={(repeat) => form.change({ repeat })} />
        </InlineRow>
      )}
      <CurrencyQuestions form={form} />
      <PanelRow
        {...rowOf('note')}
        testID="tx-note"
        label={t('form.note')}
        value={entry.note || null}
        last
      />
    </FormGroup>
  )
}

function PanelRow({
  ref,
  ...row
}: ComponentProps<typeof FieldRow> & { ref: RefObject<View | null> | null }) {
  return (
    <Box ref={ref}>
      <FieldRow {...row} />
    </Box>
  )
}

/** The text as it is typed while the keypad is open, else the amount. */
function amountText({ entry, currency, panel }: EntryForm, locale: 'ru' | 'en'): string | null {
  const typed = entry.amount
  if (typed === '' && panel !== 'amount') return null
  const money = panel === 'amount' || !currency ? null : formatTypedMoney(typed, currency, locale)
  return money ?? `${typed} ${currency ?? ''}`.trim()
}

const accountText = (account: AccountRecord | undefined): string | null =>
  account ? `${account.name} ${account.currency.toUpperCase()}` : null
