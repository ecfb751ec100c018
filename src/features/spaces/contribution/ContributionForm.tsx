import { useState } from 'react'
import type { CivilDay } from '@/core'
import { accountsQuery } from '@/data/access/accounts'
import { AlreadyRecordedError, saveErrorKey } from '@/data/access/errors'
import {
  type ContributionInput,
  confirmRecurringContribution,
  createContribution,
} from '@/data/contributions/pairs'
import { all, leftOutOf } from '@/data/live/load'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { pickableAccounts } from '@/data/money/balances'
import { sameCurrency } from '@/data/money/mainCurrency'
import { useMainCurrencyIfAny } from '@/data/rates/useMainCurrency'
import type { AccountRecord, RecurringTransactionRecord, SpaceRecord } from '@/data/schema/records'
import { PERSONAL_SCOPE, type Scope } from '@/data/scope/scope'
import { appNow, type DateLocale, useTranslation, withDatePart } from '@/i18n'
import { amountKey, changedFrom } from '@/shell/leaving/formChanges'
import { useNewDay } from '@/shell/leaving/useNewDay'
import { useFormExit } from '@/shell/pages/FormScreen'
import { OverlayScreen } from '@/shell/pages/OverlayScreen'
import { OverlayState } from '@/shell/pages/OverlayState'
import { Button, Field, MoneyField } from '@/ui'
import { Buttons } from '@/ui/controls/Buttons'
import { DateRow } from '@/ui/fields/DateRow'
import { formatMinorForInput } from '@/ui/fields/moneyInput'
import { RateField } from '@/ui/fields/RateField'
import { useRateText } from '@/ui/fields/useRateText'
import { useSaving } from '@/ui/fields/useSaving'
import { PageTitle } from '@/ui/page/headers'
import { ErrorText } from '@/ui/states/ErrorText'
import { ExcludedRowsNote } from '@/ui/states/ExcludedRowsNote'
import { AccountChoice } from '../AccountChoice'
import { type ContributionPlace, checkContribution } from './contributionEntry'

/** A due contribution that the user confirms. */
type ContributionOccurrence = { template: RecurringTransactionRecord; day: CivilDay }

/** Moves money from an account of the user's own to one of the shared budget. */
export function ContributionForm({
  space,
  occurrence,
}: {
  space: SpaceRecord
  occurrence?: ContributionOccurrence
}) {
  const scope: Scope = { kind: 'space', spaceId: space.id }
  const mineLoad = useScopedQuery(accountsQuery.list, PERSONAL_SCOPE)
  const oursLoad = useScopedQuery(accountsQuery.list, scope)
  const load = all(
    mineLoad,
    oursLoad,
    // Without one the form still shows; saving tells.
    useMainCurrencyIfAny(PERSONAL_SCOPE),
  )
  if (load.status !== 'ready') return <OverlayState state={load} entryHint />
  const [mine, ours, personal] = load.value
  return (
    <ReadyForm
      occurrence={occurrence}
      scope={scope}
      mine={mine}
      ours={ours}
      damagedAccounts={leftOutOf(mineLoad, oursLoad)}
      main={{ personal, space: space.currency }}
    />
  )
}

type Values = {
  fromId: string | null
  toId: string | null
  amount: string
  date: Date
  note: string
}

function valuesAtOpen(
  occurrence: ContributionOccurrence | undefined,
  mine: readonly AccountRecord[],
  locale: DateLocale,
): Values {
  const now = appNow()
  if (!occurrence) return { fromId: null, toId: null, amount: '', date: now, note: '' }
  const { accountId, targetAccountId, amount, currency, note } = occurrence.template
  const from = mine.find(({ id }) => id === accountId)
  return {
    fromId: accountId,
    toId: targetAccountId,
    // The account may have another currency by now, in which the amount would mean another sum.
    amount:
      from && sameCurrency(from.currency, currency)
        ? formatMinorForInput(amount, currency, locale)
        : '',
    date: withDatePart(now, occurrence.day) ?? now,
    note: note ?? '',
  }
}

async function saveContribution(
  input: ContributionInput,
  occurrence?: ContributionOccurrence,
): Promise<void> {
  if (!occurrence) {
    await createContribution(input)
    return
  }
  const { template, day } = occurrence
  const { posted } = await confirmRecurringContribution(template.id, day, input)
  if (!posted) throw new AlreadyRecordedError()
}

function ReadyForm({
  occurrence,
  scope,
  mine,
  ours,
  damagedAccounts,
  main,
}: {
  occurrence: ContributionOccurrence | undefined
  scope: Scope
  mine: readonly AccountRecord[]
  ours: readonly AccountRecord[]
  damagedAccounts: number
  main: { personal: string | null; space: string }
}) {
  const { t, locale } = useTranslation()
  const openNow = () => valuesAtOpen(occurrence, mine, locale)
  const [opened, setOpened] = useState(openNow)
  const [values, setValues] = useState(opened)
  const changed = changedFrom(opened, values, { amount: amountKey })
  useNewDay(!occurrence && !changed, () => {
    const anew = openNow()
    setOpened(anew)
    setValues(anew)
  })
  const { fromId, toId, amount, date, note } = values

  const from = mine.find(({ id }) => id === fromId)
  const to = ours.find(({ id }) => id === toId)
  const transferRate = useRateText(from?.currency, to?.currency, date)
  const fromRate = useRateText(from?.currency, main.personal, date)
  const toRate = useRateText(to?.currency, main.space, date)

  const exit = useFormExit(changed)
  const saving = useSaving<ContributionPlace>(exit.close, (failure) => t(saveErrorKey(failure)))
  const change = (patch: Partial<Values>) => {
    setValues((current) => ({ ...current, ...patch }))
    saving.forget()
  }
  const save = () => {
    const rates = {
      transferRate: transferRate.text,
      fromRate: fromRate.text,
      toRate: toRate.text,
    }
    const checked = checkContribution({ from, to, amount, date, note, ...rates }, main, t)
    if (!checked.ok) return saving.refuse(checked.text, checked.place)
    return saving.save(() => saveContribution(checked.input, occurrence), { place: 'end' })
  }

  const failure = saving.errorAt('end')
  const isRecorded = failure === t('recurring.alreadyRecorded')
  return (
    <OverlayScreen>
      <PageTitle testID={occurrence && 'contribution-occurrence-label'}>
        {occurrence
          ? t('recurring.confirmTitle', { type: t('recurring.typeContribution') })
          : t('space.contribution.title')}
      </PageTitle>
      <AccountChoice
        testID="contribution-from"
        label={t('space.contribution.from')}
        scope={PERSONAL_SCOPE}
        accounts={pickableAccounts(mine, opened.fromId ? [opened.fromId] : [])}
        value={fromId}
        onChange={(id) => change({ fromId: id })}
        error={saving.errorAt('from')}
      />
      <AccountChoice
        testID="contribution-to"
        label={t('space.contribution.to')}
        scope={scope}
        accounts={pickableAccounts(ours, opened.toId ? [opened.toId] : [])}
        value={toId}
        onChange={(id) => change({ toId: id })}
        error={saving.errorAt('to')}
      />
      {!(from && to) && <ExcludedRowsNote count={damagedAccounts} />}
      <MoneyField
        testID="contribution-amount"
        label={[t('space.contribution.fromAmount'), from?.currency].filter(Boolean).join(', ')}
        currency={from?.currency}
        value={amount}
        onChangeValue={(typed) => change({ amount: typed })}
        onSubmitEditing={save}
        error={saving.errorAt('amount')}
      />
      <PairRate
        testID="contribution-transfer-rate"
        label="form.transferRate"
        rate={transferRate}
        error={saving.errorAt('transferRate')}
      />
      <PairRate
        testID="contribution-from-fx"
        label="form.fxRate"
        rate={fromRate}
        error={saving.errorAt('fromRate')}
      />
      <PairRate
        testID="contribution-to-fx"
        label="form.fxRate"
        rate={toRate}
        error={saving.errorAt('toRate')}
      />
      <DateRow
        value={date}
        onChange={(picked) => change({ date: picked })}
        locale={locale}
        withTime
      />
      <Field
        testID="contribution-note"
        label={t('space.contribution.note')}
        value={note}
        onChangeText={(typed) => change({ note: typed })}
        onSubmitEditing={save}
      />
      <ErrorText
        testID={isRecorded ? 'contribution-already' : 'contribution-failed'}
        text={failure}
      />
      <Buttons>
        <Button testID="contribution-submit" busy={saving.busy} onPress={save}>
          {t('space.contribution.submit')}
        </Button>
      </Buttons>
    </OverlayScreen>
  )
}

/** Shows only between different currencies. */
function PairRate({
  testID,
  label,
  rate: { pair, text, type },
  error,
}: {
  testID: string
  label: 'form.transferRate' | 'form.fxRate'
  rate: ReturnType<typeof useRateText>
  error: string | undefined
}) {
  const { t } = useTranslation()
  if (!pair) return null
  return (
    <RateField
      testID={testID}
      label={t(label, pair)}
      value={text}
      onChangeText={type}
      error={error}
    />
  )
}
