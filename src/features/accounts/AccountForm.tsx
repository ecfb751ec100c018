/*
 * Shows one form for both a new account and an existing one, and writes the result through
 * createAccount or updateAccount. The typed values and the initial rate are held apart: values in
 * local state, the rate in useInitialRate, and either one differing from its starting point counts
 * as a change. Saving first settles a rate still being typed in the panel, then closes at once if
 * an existing account is unchanged, then checks the input, and only then writes. Refusals carry a
 * place, which decides the field that shows the text.
 */
import { useRef, useState } from 'react'
import { NAME_MAX } from '@/core'
import { accountHistoryQuery, createAccount, updateAccount } from '@/data/access/accounts'
import { AccountCurrencyLockedError, MainCurrencyChangedError } from '@/data/access/errors'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import type { AccountRecord } from '@/data/schema/records'
import type { Scope } from '@/data/scope/scope'
import { useTranslation } from '@/i18n'
import { amountKey, changedFrom } from '@/shell/leaving/formChanges'
import { FormScreen, useFormExit } from '@/shell/pages/FormScreen'
import { Button, Field, MoneyField } from '@/ui'
import { CurrencyPicker } from '@/ui/choices/CurrencyPicker'
import { SelectGrid } from '@/ui/choices/SelectGrid'
import { Buttons } from '@/ui/controls/Buttons'
import type { OwnRate } from '@/ui/fields/CustomRatePanel'
import { FormBlock } from '@/ui/fields/FormBlock'
import { RateField } from '@/ui/fields/RateField'
import { formatFxRateInput } from '@/ui/fields/rateInput'
import { useSaving } from '@/ui/fields/useSaving'
import { AccountLifecycle } from './AccountLifecycle'
import {
  ACCOUNT_TYPES,
  type AccountPlace,
  type AccountValues,
  accountPatch,
  balanceOf,
  checkAccount,
  offersInitialRate,
  valuesAtOpen,
} from './accountValues'
import { InitialRatePanel } from './InitialRatePanel'
import { needsInitialRate } from './initialRate'
import { useInitialRate } from './useInitialRate'

/** Makes an account, or changes, archives and deletes one. */
export function AccountForm({
  account,
  scope,
  groupId,
  mainCurrency,
  onDeleting,
}: {
  /** None for a new one. */
  account?: AccountRecord
  /** By default the active one. */
  scope?: Scope
  /**
   * Goes only into createAccount; an edit does not pass it on.
   */
  groupId: string
  mainCurrency: string | null
  /** Hears of a deletion from here before the account is gone, and with null that it failed. */
  onDeleting?: (account: AccountRecord | null) => void
}) {
  const { t, locale } = useTranslation()
  // State keeps the account of the first render, so a newer record arriving through the prop does
  // not shift what the edits are compared with or patched against.
  const [opened] = useState(account)
  const [atOpen] = useState(() => valuesAtOpen(account, mainCurrency, locale))
  const [values, setValues] = useState(atOpen)
  const { currency } = values
  const balance = balanceOf(values)

  const rate = useInitialRate(account, currency, mainCurrency)

  const history = useScopedQuery(accountHistoryQuery, account?.id ?? '')
  // While the history is still loading this is false, so the check in save may let a currency
  // change through. The failure handler below has its own text for AccountCurrencyLockedError.
  const currencyLocked = history.status === 'ready' && history.value.length > 0

  // Balances are compared by their amountKey rather than by the raw text in the field.
  const valuesChanged = changedFrom(atOpen, values, { balance: amountKey })
  // The rate is not among the values, so without the second condition a form with only a new rate
  // would count as untouched.
  const exit = useFormExit(valuesChanged || rate.text !== rate.suggested)
  const saving = useSaving<AccountPlace>(exit.close, (failure) => {
    if (failure instanceof AccountCurrencyLockedError) return t('accounts.currencyLocked')
    if (failure instanceof MainCurrencyChangedError) return t('form.epochChanged')
    return t('accounts.saveFailed')
  })

  const change = (changed: Partial<AccountValues>) => {
    // Merging into the latest state keeps both changes when two arrive before the next render.
    setValues((latest) => ({ ...latest, ...changed }))
    saving.forget()
  }

  // Handed to InitialRatePanel and null until something fills it, in which case save skips the
  // step. When settle() resolves to false, the save ends before anything is checked or written.
  const ownRate = useRef<OwnRate>(null)
  const save = async (rateText = rate.text) => {
    // A rate of their own that the user has typed is a part of what they save.
    if (ownRate.current && !(await ownRate.current.settle())) return
    // Compares the argument, not rate.text, which this closure still holds from its own render.
    // With a suggested "90" and a confirmed "92", rate.text here is still "90", and only rateText
    // shows the change.
    const rateChanged = rateText !== rate.suggested
    // An untouched existing account closes without a write. A new one never takes this way out, so
    // even an empty form reaches checkAccount.
    if (opened && !valuesChanged && !rateChanged) return exit.close()
    const checked = checkAccount({
      values,
      rate: rateText,
      opened,
      mainCurrency,
      currencyLocked,
      t,
    })
    if (!checked.ok) return saving.refuse(checked.text, checked.place)
    // The choice rests on opened, not on the current prop, so a form that began as an edit stays
    // one. A failed write belongs to no single field, and 'name' is given as its place.
    return saving.save(
      () =>
        opened
          ? updateAccount(opened.id, accountPatch(opened, checked.account, rateChanged))
          : createAccount({ ...checked.account, groupId }, { scope }),
      { place: 'name' },
    )
  }

  return (
    <FormScreen title={t(account ? 'accounts.editTitle' : 'accounts.newTitle')} scope={scope}>
      <Field
        testID="account-name"
        label={t('accounts.name')}
        placeholder={t('accounts.namePlaceholder')}
        maxLength={NAME_MAX}
        value={values.name}
        onChangeText={(name) => change({ name })}
        onSubmitEditing={() => save()}
        error={saving.errorAt('name')}
      />
      <FormBlock title={t('accounts.typeLabel')}>
        <SelectGrid
          items={ACCOUNT_TYPES.map((id) => ({ id, label: t(`accounts.type.${id}`) }))}
          value={values.type}
          onChange={(type) => change({ type })}
        />
      </FormBlock>
      <FormBlock
        title={t('accounts.currency')}
        error={saving.errorAt('currency')}
        errorID="account-currency-error"
      >
        <CurrencyPicker value={currency} onChange={(chosen) => change({ currency: chosen })} />
      </FormBlock>
      <MoneyField
        testID="account-balance"
        label={t('accounts.initialBalance')}
        placeholder={t('accounts.initialBalancePlaceholder')}
        currency={currency ?? undefined}
        allowNegative
        value={values.balance}
        onChangeValue={(text) => change({ balance: text })}
        onSubmitEditing={() => save()}
        error={saving.errorAt('balance')}
      />
      {currency && mainCurrency && needsInitialRate(balance, currency, mainCurrency) && (
        <RateField
          testID="account-initial-rate"
          label={t('accounts.initialRate', { from: currency, to: mainCurrency })}
          value={rate.text}
          onChangeText={(text) => {
            // The rate lives outside values and does not pass through change, so saving.forget()
            // has to be called here as well.
            rate.type(text)
            saving.forget()
          }}
          onSubmitEditing={() => save()}
          error={saving.errorAt('rate')}
        />
      )}
      {account &&
        mainCurrency &&
        rate.ofDay &&
        offersInitialRate(account, values, rate.text, mainCurrency) && (
          <InitialRatePanel
            account={account}
            mainCurrency={mainCurrency}
            rate={rate.ofDay}
            day={rate.openedAt}
            ownRate={ownRate}
            onConfirm={(confirmed) => {
              // The panel confirms a rate value, while the field and checkAccount work with text,
              // so it is formatted for the locale once and the same text goes to both.
              const text = formatFxRateInput(confirmed, locale)
              rate.type(text)
              // The field holds it only after this press.
              return save(text)
            }}
          />
        )}
      <Buttons>
        <Button testID="account-save" busy={saving.busy} onPress={() => save()}>
          {t('accounts.save')}
        </Button>
        <Button variant="tonal" onPress={exit.cancel}>
          {t('common.cancel')}
        </Button>
      </Buttons>
      {account && (
        <AccountLifecycle account={account} onDeleting={onDeleting} onDeleted={exit.close} />
      )}
    </FormScreen>
  )
}
