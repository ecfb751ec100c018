/*
 * Checks single synchronised rows: each schema extends the same base of ids and timestamps with
 * its own columns. Since deletedAt is just another column, a tombstone must still satisfy all the
 * others. Rules that span several columns are refinements added after the fields, and each reports
 * its issue on one column through path. A nullable column without a default must be present as
 * null, because a missing key fails.
 */
import { z } from 'zod'
import {
  countSchema,
  filledTextSchema,
  momentSchema,
  uuidSchema,
  wholeNumberSchema,
} from './basicFields'
import {
  CATEGORY_DESCRIPTION_MAX,
  currencyCodeSchema,
  dateFormatSchema,
  isoDateSchema,
  localeSchema,
  NAME_MAX,
  timeFormatSchema,
  transactionAmountSchema,
  transactionOriginalSchema,
  weekStartSchema,
} from './fields'

// The synchronised records as the service checks them. The app's own rows have more columns, which
// these schemas would drop: it uses the field rules alone.

const baseRowSchema = z.object({
  id: uuidSchema,
  /** The author. */
  userId: uuidSchema,
  createdAt: momentSchema,
  updatedAt: momentSchema,
  /** Set for a deleted row, which stays as a tombstone. */
  deletedAt: momentSchema.nullable(),
})

/** The fields that every synchronised record has. */
export type BaseRow = z.infer<typeof baseRowSchema>

/**
 * Nothing is trimmed here, so a single space passes while an empty string fails.
 */
const nameSchema = z.string().min(1).max(NAME_MAX)

/**
 * The three nullable initial columns are checked one by one. A row with only some of them set
 * still parses, so readers must test each for null.
 */
export const accountSchema = baseRowSchema.extend({
  groupId: uuidSchema,
  name: nameSchema,
  type: z.enum(['cash', 'card', 'bank', 'savings', 'other']),
  currency: currencyCodeSchema,
  initialBalance: wholeNumberSchema,
  initialFxRate: z.string().nullable(),
  initialBalanceMain: wholeNumberSchema.nullable(),
  initialMainCurrency: currencyCodeSchema.nullable(),
  archived: z.boolean(),
  sortOrder: wholeNumberSchema,
})

/**
 * Only the form of parentId is checked. Whether the parent exists, has the same type or leads back
 * to this row can't be told from one row.
 */
export const categorySchema = baseRowSchema.extend({
  parentId: uuidSchema.nullable(),
  name: nameSchema,
  type: z.enum(['income', 'expense']),
  icon: z.string(),
  color: z.string(),
  description: z.string().max(CATEGORY_DESCRIPTION_MAX).nullable(),
  sortOrder: wholeNumberSchema,
  archived: z.boolean(),
})

/**
 * Defaults are filled in before the refinements run, so a row without contributionId counts there
 * as null and may carry an original. In the second refinement a missing original yields undefined,
 * which never equals the row's currency, so such rows pass. Both sides are upper-cased: an
 * original in "eur" on a "EUR" account is refused.
 */
export const transactionSchema = baseRowSchema
  .extend({
    type: z.enum(['income', 'expense', 'transfer']),
    amount: transactionAmountSchema,
    /** The account's currency. */
    currency: currencyCodeSchema,
    amountMain: countSchema,
    mainCurrency: currencyCodeSchema,
    fxRate: z.string(),
    accountId: uuidSchema,
    transferAccountId: uuidSchema.nullable(),
    categoryId: uuidSchema.nullable(),
    date: momentSchema,
    note: z.string().nullable(),
    tags: z.array(z.string()).default([]),
    recurringId: uuidSchema.nullable(),
    spaceId: uuidSchema.nullable().default(null),
    transferAmount: transactionAmountSchema.nullable().default(null),
    transferFxRate: z.string().nullable().default(null),
    contributionId: uuidSchema.nullable().default(null),
    original: transactionOriginalSchema.nullish(),
  })
  .refine((row) => !row.original || (row.type !== 'transfer' && row.contributionId === null), {
    error: 'original is allowed only on income and expense',
    path: ['original'],
  })
  .refine((row) => row.original?.currency.toUpperCase() !== row.currency.toUpperCase(), {
    error: 'original currency must differ from the account currency',
    path: ['original'],
  })

/**
 * Settings travel as an ordinary row, with their own id and tombstone column.
 */
export const userSettingsSchema = baseRowSchema.extend({
  mainCurrency: currencyCodeSchema,
  locale: localeSchema,
  timeFormat: timeFormatSchema,
  dateFormat: dateFormatSchema,
  weekStart: weekStartSchema,
})

/**
 * Equal dates are allowed, so a period of one day passes, while a start of 2024-05-02 with an end
 * of 2024-05-01 is reported on periodEnd. The length isn't compared with periodType.
 */
export const budgetPeriodSchema = baseRowSchema
  .extend({
    periodType: z.enum(['monthly', 'weekly', 'custom']),
    periodStart: isoDateSchema,
    periodEnd: isoDateSchema,
    totalLimit: countSchema.nullable(),
    currency: currencyCodeSchema,
  })
  .refine((period) => period.periodStart <= period.periodEnd, {
    error: 'periodStart must be on or before periodEnd',
    path: ['periodEnd'],
  })

/**
 * Comparing the two booleans enforces the rule both ways: "fixed" with null gives false === true
 * and fails, and so does "discretionary" with 0, as 0 is not null. "fixed" with 0 passes.
 */
export const budgetAllocationSchema = baseRowSchema
  .extend({
    budgetPeriodId: uuidSchema,
    categoryId: uuidSchema,
    plannedAmount: countSchema.nullable(),
    kind: z.enum(['fixed', 'flexible', 'discretionary']),
    carryOver: z.boolean().default(true),
  })
  .refine(({ kind, plannedAmount }) => (kind === 'discretionary') === (plannedAmount === null), {
    error: 'plannedAmount must be null iff kind is discretionary',
    path: ['plannedAmount'],
  })

/**
 * A contribution needs a target account and must have a null category; income and expense must
 * have a null target but may go without a category. The refinements are separate, so a
 * contribution that breaks both rules gets an issue on each column.
 */
export const recurringTransactionSchema = baseRowSchema
  .extend({
    type: z.enum(['income', 'expense', 'contribution']),
    amount: transactionAmountSchema,
    currency: currencyCodeSchema,
    accountId: uuidSchema,
    categoryId: uuidSchema.nullable(),
    rrule: filledTextSchema,
    nextDate: isoDateSchema,
    note: z.string().nullable(),
    autoPost: z.boolean(),
    /** The space's account that a contribution goes to. */
    targetAccountId: uuidSchema.nullable(),
  })
  .refine(({ type, targetAccountId }) => (type === 'contribution') === (targetAccountId !== null), {
    error: 'targetAccountId must be set iff type is contribution',
    path: ['targetAccountId'],
  })
  .refine(({ type, categoryId }) => type !== 'contribution' || categoryId === null, {
    error: 'contribution template has no category',
    path: ['categoryId'],
  })

/**
 * A query without a label carries null, and one without a category does too.
 */
export const quickQuerySchema = baseRowSchema.extend({
  label: filledTextSchema.nullable(),
  amount: transactionAmountSchema,
  currency: currencyCodeSchema,
  categoryId: uuidSchema.nullable(),
  sortOrder: wholeNumberSchema,
})
