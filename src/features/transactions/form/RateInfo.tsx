import { formatMoney } from '@/core'
import { noticeKey, type RateChange } from '@/data/money/ratePlans'
import {
  type DatePrefs,
  formatDate,
  type Translate,
  useDateFormatPrefs,
  useTranslation,
} from '@/i18n'
import { AppText, Button, LiveRegion } from '@/ui'
import { formatRateChange } from '@/ui/fields/rateInput'
import { useNoRateText } from '@/ui/fields/useNoRateText'
import { InfoBlock } from './InfoBlock'
import type { EntryForm } from './useEntryForm'

/** What the amount is converted at, how an edit changes that, and the ways out without a rate. */
export function RateInfo({ form }: { form: EntryForm }) {
  const { t } = useTranslation()
  const prefs = useDateFormatPrefs()
  const { rateLine, mainPlan, account } = form
  const isMissing = form.missingRate !== null
  const isPending = mainPlan.kind === 'pending' && account && !rateLine
  return (
    <>
      {rateLine && !isMissing && (
        <InfoBlock>
          <AppText testID="tx-rate-line" family="$mono" size="$moneyS" color="$textSecondary">
            {lineText(rateLine, t, prefs)}
          </AppText>
        </InfoBlock>
      )}
      {isPending && !isMissing && (
        <InfoBlock>
          <AppText testID="tx-rate-pending" size="$bodyS" color="$textSecondary">
            {t('fx.noRate.pending', { from: account.currency.toUpperCase(), to: form.pricedIn })}
          </AppText>
        </InfoBlock>
      )}
      <LiveRegion testID="tx-rate-notice-region">
        <MainNotice form={form} />
      </LiveRegion>
      <LiveRegion testID="tx-cross-notice-region">
        <CrossNotice form={form} />
      </LiveRegion>
      <LiveRegion testID="tx-no-rate-region">
        <MissingRate form={form} />
      </LiveRegion>
    </>
  )
}

function lineText(
  { basis, amount }: NonNullable<EntryForm['rateLine']>,
  t: Translate,
  prefs: DatePrefs,
): string {
  if (basis.kind !== 'auto') return t(`fx.line.${basis.kind}`, { amount })
  const line = t('fx.line.auto', { amount, date: formatDate(basis.date, 'date', prefs) })
  return basis.erapi ? `${line} · ${t('fx.line.source')}` : line
}

/** An edit will state the transaction's value in the main currency at another rate. */
function MainNotice({ form }: { form: EntryForm }) {
  const { t } = useTranslation()
  const { mainPlan, account, pricedIn } = form
  if ((mainPlan.kind !== 'auto' && mainPlan.kind !== 'custom') || !mainPlan.notice) return null
  const accept = () =>
    form.change({ acceptedNotice: noticeKey(mainPlan, account?.currency, pricedIn) })
  return (
    <InfoBlock>
      <Change testID="tx-rate-notice-main" to={pricedIn} of={mainPlan.notice} on={mainPlan.date} />
      {mainPlan.canKeep && (
        <Button
          testID="tx-rate-keep"
          variant="tonal"
          onPress={() => form.change({ keepMainRate: true })}
        >
          {t('fx.notice.keep')}
        </Button>
      )}
      {form.noticeOpen && (
        <Button testID="tx-rate-accept" variant="tonal" onPress={accept}>
          {t('fx.notice.accept')}
        </Button>
      )}
    </InfoBlock>
  )
}

/** On its new day, the account will be charged another amount. */
function CrossNotice({ form }: { form: EntryForm }) {
  const { t, locale } = useTranslation()
  const { crossDate, cross, entry } = form
  if (crossDate.kind !== 'auto' || !crossDate.notice || !cross) return null
  const { notice, date } = crossDate
  const amounts = {
    before: formatMoney(notice.debitedBefore, cross.to, { locale }),
    after: formatMoney(notice.debitedAfter, cross.to, { locale }),
  }
  return (
    <InfoBlock>
      <Change testID="tx-rate-notice-cross" to={cross.to} of={notice} on={date} />
      <AppText testID="tx-rate-notice-debited" family="$mono" size="$moneyS">
        {t(entry.type === 'income' ? 'fx.notice.credited' : 'fx.notice.debited', amounts)}
      </AppText>
      <Button
        testID="tx-cross-keep"
        variant="tonal"
        onPress={() => form.change({ keepCrossRate: true })}
      >
        {t('fx.notice.keep')}
      </Button>
    </InfoBlock>
  )
}

function Change({
  testID,
  to,
  of,
  on,
}: {
  testID: string
  to: string
  of: RateChange
  /** The day of the new rate, unless it is the user's own. */
  on: string | null
}) {
  const { t, locale } = useTranslation()
  const prefs = useDateFormatPrefs()
  const rates = { to, ...formatRateChange(of, locale) }
  return (
    <AppText testID={testID} size="$bodyS">
      {on === null
        ? t('fx.notice.main', rates)
        : t('fx.notice.mainDated', { ...rates, date: formatDate(on, 'date', prefs) })}
    </AppText>
  )
}

/** The transaction can't be saved yet: a rate is missing. */
function MissingRate({ form }: { form: EntryForm }) {
  const { t } = useTranslation()
  const noRateText = useNoRateText()
  const { missingRate, entry } = form
  if (!missingRate) return null
  const { canKeep, cross } = missingRate
  return (
    <InfoBlock>
      <AppText testID="tx-no-rate" size="$bodyS">
        {noRateText(missingRate, entry.date)}
      </AppText>
      <Button testID="tx-no-rate-custom" variant="tonal" onPress={() => form.show('customRate')}>
        {t('fx.noRate.setCustom')}
      </Button>
      {canKeep && (
        <Button
          testID="tx-no-rate-keep"
          variant="tonal"
          onPress={() => form.change({ keepMainRate: true })}
        >
          {t('fx.notice.keep')}
        </Button>
      )}
      {cross && entry.type === 'expense' && (
        <Button testID="tx-no-rate-debited" variant="tonal" onPress={() => form.show('cross')}>
          {t('fx.noRate.enterDebited')}
        </Button>
      )}
    </InfoBlock>
  )
}
