import { type AmountMinor, agreementPeriodStart, type CivilDay } from '@/core'
import { agreementPostedByEngine } from '@/data/contributions/agreementPrompt'
import { myAgreementTerms } from '@/data/contributions/agreementTerms'
import { localDayOf } from '@/i18n'
import { isCardClosed } from './marks'

/** How many days a new month is news. */
const NEW_MONTH_DAYS = 3

const isNewMonth = (today: Date): boolean => today.getDate() <= NEW_MONTH_DAYS

/** What the app has just contributed by itself, as agreed. */
export type NewMonth = { amountMinor: AmountMinor; currency: string; month: CivilDay }

/** Null when there is nothing to tell, or when the user has read it. */
export async function newMonthOf(spaceId: string, today: Date): Promise<NewMonth | null> {
  if (!isNewMonth(today)) return null
  const terms = await myAgreementTerms(spaceId)
  if (!terms?.amountMinor || terms.currency === null) return null
  if (!(await agreementPostedByEngine(spaceId, today))) return null
  const month = agreementPeriodStart(localDayOf(today))
  if (await isCardClosed(spaceId, month)) return null
  return { amountMinor: terms.amountMinor, currency: terms.currency, month }
}

/** Whether a new amount may also change what this month's contribution was. */
export const canChangeThisMonth = async (spaceId: string, today: Date): Promise<boolean> =>
  isNewMonth(today) && agreementPostedByEngine(spaceId, today)
