import { useState } from 'react'
import { rateOf } from '@/data/money/ratePlans'
import { useAutoRate } from '@/data/rates/useAutoRate'
import type { AccountRecord } from '@/data/schema/records'
import { appNow, useTranslation } from '@/i18n'
import { useSuggestedRate } from '@/ui/fields/useRateText'
import { suggestedRate } from './initialRate'

/** The rate field of an account's opening balance, which fills itself until the user types. */
export function useInitialRate(
  account: AccountRecord | undefined,
  currency: string | null,
  mainCurrency: string | null,
) {
  const { locale } = useTranslation()
  const [openedAt] = useState(appNow)
  const ofDay = useAutoRate({ from: currency, to: mainCurrency, date: openedAt })
  const dayRate = ofDay && rateOf(ofDay)
  const suggested = suggestedRate({ account, currency, mainCurrency, dayRate, locale })
  return {
    ...useSuggestedRate(`${currency}>${mainCurrency}`, suggested),
    /** What the field holds as long as the user leaves it alone. */
    suggested,
    /** The rate of the day on which the form opened, and that day. */
    ofDay,
    openedAt,
  }
}
