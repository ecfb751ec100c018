import type { Locale } from '@/core'
import { findOrCreateCurrentMonthlyPeriod } from '@/data/access/budget'
import { UnknownCurrencyError } from '@/data/access/errors'
import { bootResult, publishBootOutcome } from '@/data/owner/bootOutcome'
import { ensureOwner, forgetOwner } from '@/data/owner/owner'
import { catchUpAtStart } from '@/data/recurring/runner'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { seedIfEmpty } from '@/data/seeding/seed'
import { appNow, i18n } from '@/i18n'
import { isAuthenticated } from '@/services'
import { armRecurringTriggers } from '../recurring/triggers'

/**
 * Readies the data of a known owner for their screens: starter data, this month's budget, repeats
 * that are due, and their language. Safe to repeat; true when the starter data was missing.
 */
export async function completeLocalSetup(language: Locale): Promise<boolean> {
  const seeded = await seedIfEmpty()
  const now = appNow()
  await startMonth(now)
  // With an account, repeats wait until the device has heard what became of them elsewhere.
  if (!isAuthenticated()) await catchUpAtStart()
  if (language !== i18n.language) await i18n.changeLanguage(language)
  return seeded
}

async function startMonth(now: Date): Promise<void> {
  try {
    await findOrCreateCurrentMonthlyPeriod(now, PERSONAL_SCOPE)
  } catch (error) {
    // A newer service may know a currency that this version can't count in. Screens tell of it.
    if (!(error instanceof UnknownCurrencyError)) throw error
    console.warn(`[bootstrap] бюджет месяца пропущен: ${error.message}`)
  }
}

/**
 * Lets whoever signs out before any data of the account has come go on without it: nothing would
 * ever end their wait.
 */
export async function stopAwaitingAccount(): Promise<void> {
  if (bootResult.get().outcome !== 'awaiting-account') return
  forgetOwner()
  const { settings } = await ensureOwner()
  await completeLocalSetup(settings.locale)
  publishBootOutcome('local')
  armRecurringTriggers()
}
