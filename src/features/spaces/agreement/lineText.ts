import { contributionAgreementState, formatMoney } from '@/core'
import type { SpaceMemberRecord } from '@/data/schema/records'
import type { DateLocale, Translate } from '@/i18n'

/** What a member puts into the shared budget every month, in a few words. */
export function agreementLineText(
  member: SpaceMemberRecord,
  t: Translate,
  locale: DateLocale,
): string {
  const agreed = contributionAgreementState(member)
  switch (agreed.kind) {
    case 'none':
      return t('space.agreement.lineNone')
    case 'unset':
      return t('space.agreement.lineUnset')
    case 'amount':
      return t('space.agreement.linePerMonth', {
        amount: formatMoney(agreed.amountMinor, agreed.currency, { locale }),
      })
  }
}
