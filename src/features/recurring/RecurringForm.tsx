import { useState } from 'react'
import { accountsQuery } from '@/data/access/accounts'
import {
  createRecurringTransaction,
  softDeleteRecurringTransaction,
  updateRecurringTransaction,
} from '@/data/access/recurring'
import { scopeOfRow } from '@/data/access/rules'
import { spaceAccountsQuery } from '@/data/access/spaces'
import { all, leftOutOf } from '@/data/live/load'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { pickableAccounts } from '@/data/money/balances'
import type { RecurringTransactionRecord } from '@/data/schema/records'
import { activeScope } from '@/data/scope/scope'
import { useCategories } from '@/data/seeding/useCategories'
import { appNow, useTranslation } from '@/i18n'
import { useNewDay } from '@/shell/leaving/useNewDay'
import { openNewAccount } from '@/shell/navigation/accounts'
import { useFormExit } from '@/shell/pages/FormScreen'
import { OverlayScreen } from '@/shell/pages/OverlayScreen'
import { OverlayState } from '@/shell/pages/OverlayState'
import { offerPush } from '@/shell/pushOffer'
import { AppText, Button, Field } from '@/ui'
import { AccountList } from '@/ui/choices/AccountList'
import { CategoryPicker } from '@/ui/choices/CategoryPicker'
import { Buttons } from '@/ui/controls/Buttons'
import { ChoiceChips } from '@/ui/controls/ChoiceChips'
import { FormBlock } from '@/ui/fields/FormBlock'
import { useSaving } from '@/ui/fields/useSaving'
import { askBeforeLoss } from '@/ui/layers/askBeforeLoss'
import { ScopeLabel } from '@/ui/scope/ScopeLabel'
import { ErrorText } from '@/ui/states/ErrorText'
import { ExcludedRowsNote } from '@/ui/states/ExcludedRowsNote'
import { AmountBlock } from './AmountBlock'
import {
  contributionTarget,
  faultText,
  isChanged,
  planSave,
  type RecurringFault,
  type RecurringValues,
  valuesAtOpen,
  withAccount,
  withType,
} from './formModel'
import { groupOf } from './model'
import { ScheduleBlocks } from './ScheduleBlocks'
import { TargetBlock } from './TargetBlock'

/** A write fails beside the buttons. */
const AT_END = { place: 'end' } as const

/** Makes a recurring item, or changes or deletes one. */
export function RecurringForm({
  template,
  onDelete,
}: {
  /** None for a new item. */
  template?: RecurringTransactionRecord
  /** Told right before the template is deleted. */
  onDelete?: () => void
}) {
  const { t, locale } = useTranslation()
  const [scope] = useState(() => (template ? scopeOfRow(template) : activeScope.get()))
  const openNow = () => valuesAtOpen(template, appNow(), locale)
  const [atOpen, setAtOpen] = useState(openNow)
  const [values, setValues] = useState(atOpen)
  const changed = isChanged(atOpen, values)
  useNewDay(!template && !changed, () => {
    const anew = openNow()
    setAtOpen(anew)
    setValues(anew)
  })
  // What a member agreed to contribute changes only where it was agreed.
  const locked = template !== undefined && template.agreementSpaceId !== null

  const exit = useFormExit(!locked && changed)
  const saving = useSaving<RecurringFault['field'] | 'end'>(() => {
    exit.close()
    if (!template && values.autoPost) void offerPush('recurring', t)
  }, t('form.saveFailed'))

  const accountsLoad = useScopedQuery(accountsQuery.list, scope)
  const load = all(accountsLoad, useCategories(scope), useScopedQuery(spaceAccountsQuery))
  if (load.status !== 'ready') return <OverlayState state={load} entryHint />

  const [accounts, categories, spaceAccounts] = load.value
  const account = accounts.find(({ id }) => id === values.accountId)
  const { candidates, target } = contributionTarget(values, spaceAccounts, template)
  const contributes = values.type === 'contribution'
  const types = (['expense', 'income', 'contribution'] as const).filter(
    (type) => type !== 'contribution' || (scope.kind === 'personal' && candidates.length > 0),
  )
  const typeName = (type: RecurringValues['type']) => {
    const kind = groupOf(type)
    return kind === 'contribution' ? t('recurring.typeContribution') : t(`form.type.${kind}`)
  }

  const choose = (next: RecurringValues) => {
    setValues(next)
    saving.forget()
  }
  const change = (changes: Partial<RecurringValues>) => choose({ ...values, ...changes })

  const save = () => {
    if (locked) return
    const plan = planSave({
      values,
      atOpen,
      template,
      account,
      targetId: target?.id ?? null,
      now: appNow(),
    })
    switch (plan.kind) {
      case 'refused':
        return saving.refuse(faultText(plan.fault, t), plan.fault.field)
      case 'create':
        return saving.save(() => createRecurringTransaction(plan.input, { scope }), AT_END)
      case 'update':
        return saving.save(() => updateRecurringTransaction(plan.id, plan.patch), AT_END)
    }
  }

  const remove = (id: string) => {
    const write = () => {
      onDelete?.()
      return softDeleteRecurringTransaction(id)
    }
    return saving.save(write, { ...AT_END, failed: t('form.deleteFailed') })
  }
  const askToDelete = (id: string) =>
    askBeforeLoss(t('recurring.deleteConfirmTitle'), t('recurring.deleteConfirmBody'), {
      text: t('form.delete'),
      onPress: () => remove(id),
    })

  return (
    <OverlayScreen>
      <ScopeLabel />
      {template ? (
        <AppText testID={`recurring-type-${values.type}`} size="$titleS">
          {typeName(values.type)}
        </AppText>
      ) : (
        <ChoiceChips
          label={t('tx.filter.label')}
          items={types.map((type) => ({
            value: type,
            label: typeName(type),
            testID: `recurring-type-${type}`,
          }))}
          value={values.type}
          onChange={(type) => choose(withType(values, type, accounts, categories))}
        />
      )}
      {contributes && (
        <TargetBlock
          candidates={candidates}
          target={target}
          onChange={template ? undefined : (targetId) => change({ targetId })}
          error={saving.errorAt('target')}
        />
      )}
      <AmountBlock
        values={values}
        account={account}
        onChange={change}
        onSubmit={save}
        error={saving.errorAt('amount')}
      />
      <FormBlock
        title={t(contributes ? 'recurring.fromAccount' : 'form.account')}
        error={saving.errorAt('account')}
        errorID="recurring-account-error"
      >
        <AccountList
          accounts={pickableAccounts(accounts, template && [template.accountId])}
          value={values.accountId}
          onChange={(id) => choose(withAccount(values, accounts, id))}
          onCreate={openNewAccount}
          testIDPrefix="account-pick-"
        />
        {!account && <ExcludedRowsNote count={leftOutOf(accountsLoad)} />}
      </FormBlock>
      {!contributes && (
        <FormBlock title={t('form.category')}>
          <CategoryPicker
            categories={categories.filter(
              ({ id, type, archived }) =>
                type === values.type && (!archived || id === values.categoryId),
            )}
            value={values.categoryId}
            onChange={(categoryId) => change({ categoryId })}
          />
        </FormBlock>
      )}
      <ScheduleBlocks values={values} onChange={change} />
      <Field
        testID="recurring-note"
        label={t('form.note')}
        value={values.note}
        onChangeText={(note) => change({ note })}
        onSubmitEditing={save}
      />
      <ErrorText testID="recurring-form-error" text={saving.errorAt('end')} />
      {locked ? (
        <AppText testID="recurring-agreement-locked" color="$textSecondary">
          {t('recurring.agreementLocked')}
        </AppText>
      ) : (
        <>
          {template && (
            <AppText testID="recurring-edit-scope-hint" size="$bodyS" color="$textSecondary">
              {t('recurring.editScopeHint')}
            </AppText>
          )}
          <Buttons>
            <Button testID="recurring-save" busy={saving.busy} onPress={save}>
              {t('form.save')}
            </Button>
            {template && (
              <Button
                testID="recurring-delete"
                variant="danger"
                onPress={() => askToDelete(template.id)}
              >
                {t('form.delete')}
              </Button>
            )}
          </Buttons>
        </>
      )}
    </OverlayScreen>
  )
}
