import { useIsFocused } from 'expo-router'
import { useEffect, useEffectEvent, useState } from 'react'
import { type AmountMinor, formatMoney } from '@/core'
import { accountsQuery } from '@/data/access/accounts'
import { all } from '@/data/live/load'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { pickableAccounts } from '@/data/money/balances'
import { sameCurrency } from '@/data/money/mainCurrency'
import type { AccountRecord, SpaceRecord } from '@/data/schema/records'
import { PERSONAL_SCOPE, type Scope } from '@/data/scope/scope'
import { appNow, useTranslation } from '@/i18n'
import { isAuthenticated } from '@/services'
import { openLogin } from '@/shell/navigation/auth'
import { AppText, Button, MoneyField, Sheet } from '@/ui'
import { Buttons } from '@/ui/controls/Buttons'
import { Switch } from '@/ui/controls/Switch'
import { formatMinorForInput } from '@/ui/fields/moneyInput'
import { amountFaultText, parsePlanned } from '@/ui/fields/typedAmount'
import { useSaving } from '@/ui/fields/useSaving'
import { Box } from '@/ui/layer'
import { LiveNotice } from '@/ui/states/LiveNotice'
import { AccountChoice } from '../AccountChoice'
import { agreementRefusalKey } from './refusal'
import { saveAnswer } from './saveAnswer'
import {
  type AgreementFacts,
  type AgreementOccasion,
  agreementOffers,
  NO_FACTS,
  readAgreementFacts,
} from './sheetFacts'
import { useTurn } from './useTurn'

type AgreementSheetProps = {
  space: SpaceRecord
  occasion: AgreementOccasion
  /** The first attempt to save: from now on the answer counts, whatever arrives by sync. */
  onSaving?: () => void
  onDone: () => void
  /** Closed without an answer. */
  onClose: () => void
}

/** Asks what the user puts into a shared budget every month, once no other such question shows. */
export function AgreementSheet(props: AgreementSheetProps) {
  return useTurn() && <OpenSheet {...props} />
}

function OpenSheet(props: AgreementSheetProps) {
  const { space, occasion } = props
  const [facts, setFacts] = useState<AgreementFacts | null>(null)
  const read = async () =>
    setFacts(await readAgreementFacts(space, occasion, appNow()).catch(() => NO_FACTS))

  const readFirst = useEffectEvent(read)
  useEffect(() => {
    void readFirst()
  }, [])

  const accounts = all(
    useScopedQuery(accountsQuery.list, PERSONAL_SCOPE),
    useScopedQuery(accountsQuery.list, scopeOf(space)),
  )
  const [mine, ours] = accounts.status === 'ready' ? accounts.value : [[], []]
  if (!facts || accounts.status === 'loading') return null
  return <AgreementForm {...props} facts={facts} onOutdated={read} mine={mine} ours={ours} />
}

const scopeOf = ({ id }: SpaceRecord): Scope => ({ kind: 'space', spaceId: id })

function AgreementForm({
  space,
  occasion,
  facts,
  onOutdated,
  mine,
  ours,
  onSaving,
  onDone,
  onClose,
}: AgreementSheetProps & {
  facts: AgreementFacts
  onOutdated: () => Promise<void>
  mine: readonly AccountRecord[]
  ours: readonly AccountRecord[]
}) {
  const { t, locale } = useTranslation()
  const { currency } = space
  const [typed, setTyped] = useState(
    facts.amount === null ? '' : formatMinorForInput(facts.amount, currency, locale),
  )
  const [postThisMonth, setPostThisMonth] = useState(facts.startsThisMonth)
  const [changeThisMonth, setChangeThisMonth] = useState(true)
  const from = useChosenAccount(mine, (accounts) => accounts[0])
  const to = useChosenAccount(ours, (accounts) => defaultTarget(accounts, currency))
  const saving = useSaving<'amount' | 'from' | 'to'>(onDone, (failure) =>
    t(agreementRefusalKey(failure)),
  )
  // An account that was missing is chosen by itself once it is there.
  const fromError = from.value === null ? saving.errorAt('from') : undefined
  const toError = to.value === null ? saving.errorAt('to') : undefined
  const inFront = useIsFocused()

  const { template, legacy } = facts
  const amount = parsePlanned(typed, currency)
  const offers = agreementOffers(facts, occasion, amount.ok ? amount.amount : null, appNow())

  /** Null leaves the question open. */
  const save = (amountMinor: AmountMinor | null) => {
    if (!isAuthenticated()) return openLogin()
    const fromAccountId = template?.accountId ?? from.value
    const targetAccountId = template?.targetAccountId ?? to.value
    const needsAccounts = amountMinor !== null && amountMinor > 0 && !legacy
    if (needsAccounts && !fromAccountId) return saving.refuse(t('form.accountRequired'), 'from')
    if (needsAccounts && !targetAccountId) return saving.refuse(t('form.accountRequired'), 'to')
    onSaving?.()
    return saving.save(async () => {
      try {
        await saveAnswer({
          spaceId: space.id,
          amountMinor,
          today: appNow(),
          ...(amountMinor !== null && legacy && { retireTemplateId: legacy.id }),
          ...(needsAccounts &&
            fromAccountId &&
            targetAccountId && { fromAccountId, targetAccountId }),
          postThisMonth: offers.postThisMonth && postThisMonth,
          changeThisMonth: offers.changeThisMonth && changeThisMonth,
        })
      } catch (error) {
        // It may have failed halfway.
        await onOutdated()
        throw error
      }
    })
  }
  const saveTyped = () =>
    amount.ok ? save(amount.amount) : saving.refuse(amountFaultText(amount, t), 'amount')

  return (
    <Sheet
      testID="agreement-sheet"
      title={t('space.agreement.title')}
      onClose={onClose}
      // Behind a sign-in or the form of a first account it waits, with what was typed.
      hidden={!inFront}
      footer={
        <>
          <LiveNotice testID="agreement-refusal" text={saving.errorAt()} />
          <Buttons>
            <Button testID="agreement-save" busy={saving.busy} onPress={saveTyped}>
              {t('space.agreement.save')}
            </Button>
            {(offers.skip || offers.cancel) && (
              <Button
                testID="agreement-skip"
                variant="text"
                onPress={occasion === 'ask' ? () => save(null) : onClose}
              >
                {t(offers.cancel ? 'common.cancel' : 'space.agreement.skip')}
              </Button>
            )}
          </Buttons>
        </>
      }
    >
      <Box px="$lg" paddingBottom="$lg" gap="$lg">
        {legacy && (
          <AppText testID="agreement-transition-body">
            {t('space.agreement.transitionBody')}
          </AppText>
        )}
        <MoneyField
          testID="agreement-amount"
          label={t('space.agreement.amount', { currency })}
          currency={currency}
          value={typed}
          onChangeValue={setTyped}
          onSubmitEditing={saveTyped}
          error={saving.errorAt('amount')}
        />
        {legacy && facts.amount === null && (
          <Remark testID="agreement-legacy-no-rate">{t('space.agreement.legacyNoRate')}</Remark>
        )}
        {legacy && !sameCurrency(legacy.currency, currency) && (
          <Remark testID="agreement-legacy-now">
            {t('space.agreement.legacyNow', {
              amount: formatMoney(legacy.amount, legacy.currency, { locale }),
            })}
          </Remark>
        )}
        <Remark>{t(`space.agreement.${offers.skip ? 'schedule' : 'scheduleNoSkip'}`)}</Remark>
        {offers.accounts && (
          <>
            <AccountChoice
              testID="agreement-from"
              testIDPrefix="agreement-select-"
              label={t('space.contribution.from')}
              scope={PERSONAL_SCOPE}
              {...from}
              error={fromError}
            />
            {to.accounts.length !== 1 && (
              <AccountChoice
                testID="agreement-to"
                testIDPrefix="agreement-select-"
                label={t('space.contribution.to')}
                scope={scopeOf(space)}
                {...to}
                error={toError}
              />
            )}
          </>
        )}
        {offers.postThisMonth && (
          <Switch
            testID="agreement-post-this-month"
            label={t('space.agreement.postThisMonth')}
            value={postThisMonth}
            onChange={setPostThisMonth}
          />
        )}
        {offers.monthPosted && (
          <Remark testID="agreement-month-posted">{t('space.agreement.monthPosted')}</Remark>
        )}
        {offers.changeThisMonth && (
          <Switch
            testID="agreement-change-this-month"
            label={t('space.agreement.changeThisMonth')}
            value={changeThisMonth}
            onChange={setChangeThisMonth}
          />
        )}
      </Box>
    </Sheet>
  )
}

/** Offers accounts, of which one is chosen from the start. */
function useChosenAccount(
  all: readonly AccountRecord[],
  first: (accounts: readonly AccountRecord[]) => AccountRecord | undefined,
) {
  const [chosen, setChosen] = useState<string | null>(null)
  const accounts = pickableAccounts(all)
  const account = accounts.find(({ id }) => id === chosen) ?? first(accounts)
  return { accounts, value: account?.id ?? null, onChange: setChosen }
}

const defaultTarget = (accounts: readonly AccountRecord[], currency: string) =>
  accounts.find((account) => sameCurrency(account.currency, currency)) ?? accounts[0]

function Remark({ testID, children }: { testID?: string; children: string }) {
  return (
    <AppText testID={testID} size="$bodyS" color="$textSecondary">
      {children}
    </AppText>
  )
}
