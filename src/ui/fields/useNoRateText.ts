import { hasAutoRate } from '@/core'
import { formatDate, useDateFormatPrefs, useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import { currentSession, SYNC_ENABLED } from '@/services'

/** Says that a rate is missing, and what helps: published ones come only with an account. */
export function useNoRateText(): (pair: { from: string; to: string }, day: Date) => string {
  const { t } = useTranslation()
  const prefs = useDateFormatPrefs()
  const signedIn = useStore(currentSession) !== null
  return ({ from, to }, day) => {
    const missing = { from, to, date: formatDate(day, 'date', prefs) }
    if (!SYNC_ENABLED || !hasAutoRate(from) || !hasAutoRate(to)) return t('fx.noRate.own', missing)
    return t(signedIn ? 'fx.noRate.text' : 'fx.noRate.signIn', missing)
  }
}
