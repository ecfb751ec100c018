import type { ReactNode } from 'react'
import { pickableAccounts } from '@/data/money/balances'
import type { AccountRecord } from '@/data/schema/records'
import { type Translate, useTranslation } from '@/i18n'
import { AppText, Button, Field } from '@/ui'
import { FreshChoices } from '@/ui/a11y/FreshChoices'
import { AccountList } from '@/ui/choices/AccountList'
import { CategoryPicker } from '@/ui/choices/CategoryPicker'
import { CurrencySearch } from '@/ui/choices/CurrencySearch'
import { CustomRatePanel } from '@/ui/fields/CustomRatePanel'
import { RateField } from '@/ui/fields/RateField'
import { AmountPanel } from './AmountPanel'
import { PanelBody } from './BottomPanel'
import { CrossPanel } from './CrossPanel'
import { withCategory } from './entry'
import type { Place } from './save'
import type { Panel } from './steps'
import type { EntryForm } from './useEntryForm'

export function panelTitle(panel: Panel, form: EntryForm, t: Translate): string {
  switch (panel) {
    case 'amount':
    case 'category':
    case 'account':
    case 'toAccount':
    case 'note':
      return t(`form.${panel}`)
    case 'currency':
      return t('form.cross.currency')
    case 'cross':
      return form.cross ? t('form.cross.panelTitle', form.cross) : ''
    case 'customRate':
      return form.ratePair ? t('fx.custom.title', form.ratePair) : ''
    case 'transferRate':
      return ''
  }
}

/** What a panel asks for. */
export function EntryPanel({
  panel,
  form,
  accounts,
  onCreateAccount,
  errorAt,
}: {
  panel: Panel
  form: EntryForm
  accounts: readonly AccountRecord[]
  onCreateAccount: () => void
  errorAt: (place: Place) => string | undefined
}) {
  const { t } = useTranslation()
  const { entry, account, subject } = form
  const row = subject.kind === 'edit' ? subject.row : null
  switch (panel) {
    case 'amount':
      return <AmountPanel form={form} error={errorAt('amount')} />
    case 'currency':
      return (
        <PanelBody>
          <CurrencySearch
            value={form.currency ?? ''}
            onChange={(code) => {
              form.change({ amountCurrency: code })
              form.show('amount')
            }}
          />
        </PanelBody>
      )
    case 'cross':
      return form.cross && <CrossPanel form={form} pair={form.cross} error={errorAt('cross')} />
    case 'category':
      return (
        <Choices title={t('form.category')}>
          <CategoryPicker
            testIDPrefix="select"
            categories={form.categories}
            value={form.category?.id}
            onChange={(id) => form.finish('category', withCategory(entry, id))}
          />
        </Choices>
      )
    case 'account':
      return (
        <Choices title={t('form.account')}>
          <AccountList
            accounts={pickableAccounts(accounts, row ? [row.accountId] : [])}
            value={account?.id}
            onChange={(accountId) => form.finish('account', { accountId })}
            onCreate={onCreateAccount}
          />
        </Choices>
      )
    case 'toAccount':
      return (
        <Destination
          form={form}
          accounts={accounts}
          keepId={row?.transferAccountId}
          onCreateAccount={onCreateAccount}
        />
      )
    case 'transferRate':
      return <TransferRate form={form} error={errorAt('transferRate')} />
    case 'customRate':
      return (
        form.ratePair && (
          <PanelBody>
            <CustomRatePanel ref={form.ownRate} {...form.ratePair} onDone={() => form.show(null)} />
          </PanelBody>
        )
      )
    case 'note':
      return <Note value={entry.note} form={form} />
  }
}

function Choices({
  title,
  children,
  note,
}: {
  title: string
  children: ReactNode
  note?: ReactNode
}) {
  return (
    <PanelBody>
      <FreshChoices title={title}>{children}</FreshChoices>
      {note}
    </PanelBody>
  )
}

function Destination({
  form,
  accounts,
  keepId,
  onCreateAccount,
}: {
  form: EntryForm
  accounts: readonly AccountRecord[]
  keepId: string | null | undefined
  onCreateAccount: () => void
}) {
  const { t } = useTranslation()
  const others = pickableAccounts(accounts, keepId ? [keepId] : []).filter(
    ({ id }) => id !== form.account?.id,
  )
  return (
    <Choices
      title={t('form.toAccount')}
      note={
        form.transfer && (
          <AppText testID="tx-transfer-cross-note" size="$bodyS" color="$textSecondary">
            {t('form.transferCrossCurrency')}
          </AppText>
        )
      }
    >
      <AccountList
        accounts={others}
        value={form.destination?.id}
        onChange={(transferAccountId) => form.finish('toAccount', { transferAccountId })}
        onCreate={onCreateAccount}
      />
    </Choices>
  )
}

function TransferRate({ form, error }: { form: EntryForm; error: string | undefined }) {
  const { t } = useTranslation()
  const done = () => form.finish('transferRate')
  return (
    <PanelBody button={<Button onPress={done}>{t('form.done')}</Button>}>
      <RateField
        testID="tx-transfer-rate-input"
        aria-label={t('form.transferRate', form.transfer ?? { from: '', to: '' })}
        autoFocus
        value={form.entry.transferRate}
        onChangeText={(transferRate) => form.change({ transferRate, transferPair: form.transfer })}
        onSubmitEditing={done}
        error={error}
      />
      {form.credited && (
        <AppText testID="tx-transfer-receives-panel" size="$bodyS" color="$textSecondary">
          {[t('form.transferReceives'), form.credited].join(': ')}
        </AppText>
      )}
    </PanelBody>
  )
}

function Note({ value, form }: { value: string; form: EntryForm }) {
  const { t } = useTranslation()
  const done = () => form.show(null)
  return (
    <PanelBody
      button={
        <Button testID="tx-note-done" onPress={done}>
          {t('form.done')}
        </Button>
      }
    >
      <Field
        testID="tx-note-input"
        aria-label={t('form.note')}
        autoFocus
        value={value}
        onChangeText={(note) => form.change({ note })}
        onSubmitEditing={done}
      />
    </PanelBody>
  )
}
