import type { RateString } from '@/core'
import { formatMoney } from '@/core'
import { noticeKey } from '@/data/money/ratePlans'
import { formatDate, type Translate, useDateFormatPrefs, useTranslation } from '@/i18n'
import { AppText, Button, LiveRegion } from '@/ui'
import { formatFxRateInput } from '@/ui/fields/rateInput'
import { Box } from '@/ui/layer'
import type { RateBasis } from './rateBasis'
import type { EntryForm } from './useEntryForm'

/** What the transaction is converted at, what that changes, and the ways out without a rate. */
export function RateInfo({ form }: { form: EntryForm }) {
  const { t, locale } = useTranslation()
  const prefs = useDateFormatPrefs()
  const dateText = (day: string | Date) => formatDate(day, 'date', prefs)
  const rateText = (rate: RateString) => formatFxRateInput(rate, locale)
  const { mainPlan, crossDate, missingRate, rateLine, account } = form

  /** A rate before and after, in the currency that it leads into. */
  function noticeText(
    to: string,
    { before, after }: { before: RateString; after: RateString },
    day: string | null,
  ): string {
    const rates = { to, before: rateText(before), after: rateText(after) }
    return day === null
      ? t('fx.notice.main', rates)
      : t('fx.notice.mainDated', { ...rates, date: dateText(day) })
  }

  const mainNotice = 'notice' in mainPlan ? mainPlan.notice : null
  const crossNotice = crossDate.kind === 'auto' ? crossDate.notice : null
  return (
    <>
      {rateLine && !missingRate && (
        <Line testID="tx-rate-line">{lineText(rateLine.basis, rateLine.amount, dateText, t)}</Line>
      )}
      {mainPlan.kind === 'pending' && account && !rateLine && !missingRate && (
        <Line testID="tx-rate-pending">
          {t('fx.noRate.pending', { from: account.currency.toUpperCase(), to: form.pricedIn })}
        </Line>
      )}
      <LiveRegion testID="tx-rate-notice-region">
        {mainNotice && 'canKeep' in mainPlan && (
          <Block>
            <AppText testID="tx-rate-notice-main" size="$bodyS">
              {noticeText(form.pricedIn, mainNotice, 'date' in mainPlan ? mainPlan.date : null)}
            </AppText>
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
              <Button
                testID="tx-rate-accept"
                variant="tonal"
                onPress={() =>
                  form.change({
                    acceptedNotice: noticeKey(mainPlan, account?.currency, form.pricedIn),
                  })
                }
              >
                {t('fx.notice.accept')}
              </Button>
            )}
          </Block>
        )}
      </LiveRegion>
      <LiveRegion testID="tx-cross-notice-region">
        {crossNotice && crossDate.kind === 'auto' && form.cross && (
          <Block>
            <AppText testID="tx-rate-notice-cross" size="$bodyS">
              {noticeText(form.cross.to, crossNotice, crossDate.date)}
            </AppText>
            <AppText testID="tx-rate-notice-debited" size="$moneyS" family="$mono">
              {t(form.entry.type === 'income' ? 'fx.notice.credited' : 'fx.notice.debited', {
                before: formatMoney(crossNotice.debitedBefore, form.cross.to, { locale }),
                after: formatMoney(crossNotice.debitedAfter, form.cross.to, { locale }),
              })}
            </AppText>
            <Button
              testID="tx-cross-keep"
              variant="tonal"
              onPress={() => form.change({ keepCrossRate: true })}
            >
              {t('fx.notice.keep')}
            </Button>
          </Block>
        )}
      </LiveRegion>
      <LiveRegion testID="tx-no-rate-region">
        {missingRate && (
          <Block>
            <AppText testID="tx-no-rate" size="$bodyS">
              {t('fx.noRate.text', {
                from: missingRate.from,
                to: missingRate.to,
                date: dateText(form.entry.date),
              })}
            </AppText>
            <Button
              testID="tx-no-rate-custom"
              variant="tonal"
              onPress={() => form.show('customRate')}
            >
              {t('fx.noRate.setCustom')}
            </Button>
            {missingRate.canKeep && (
              <Button
                testID="tx-no-rate-keep"
                variant="tonal"
                onPress={() => form.change({ keepMainRate: true })}
              >
                {t('fx.notice.keep')}
              </Button>
            )}
            {missingRate.cross && form.entry.type === 'expense' && (
              <Button
                testID="tx-no-rate-debited"
                variant="tonal"
                onPress={() => form.show('cross')}
              >
                {t('fx.noRate.enterDebited')}
              </Button>
            )}
          </Block>
        )}
      </LiveRegion>
    </>
  )
}

const Line = ({ testID, children }: { testID: string; children: string }) => (
  <Box px="$lg" py="$sm">
    <AppText testID={testID} size="$moneyS" family="$mono" color="$textSecondary">
      {children}
    </AppText>
  </Box>
)

const Block = (props: { children: React.ReactNode }) => (
  <Box px="$lg" py="$md" gap="$sm" {...props} />
)

function lineText(
  basis: RateBasis,
  amount: string,
  dateText: (day: string) => string,
  t: Translate,
): string {
  if (basis.kind !== 'auto') return t(`fx.line.${basis.kind}`, { amount })
  const line = t('fx.line.auto', { amount, date: dateText(basis.date) })
  return basis.erapi ? `${line} · ${t('fx.line.source')}` : line
}
