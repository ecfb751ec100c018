import { z } from 'zod'
import { countSchema } from './basicFields'

/** Days until the service erases the content of a deleted row. */
export const TOMBSTONE_RETENTION_DAYS = 30
/** When the service looks for such rows. */
export const TOMBSTONE_SCRUB_RRULE = 'FREQ=DAILY'

/** First words of the service's log lines about erased accounts, spaces and personal data. */
export const DELETION_JOURNAL_LOG_PREFIX = 'deletion-journal'
export const deletionJournalKindSchema = z.enum([
  'account_erased',
  'space_deleted',
  'personal_data_deleted',
])

/** How often the account's personal data was erased; older writes no longer count. */
export const personalEpochResponseSchema = z.strictObject({ personal_epoch: countSchema })
