import { z } from 'zod'
import {
  currencyCodeSchema,
  transactionAmountSchema,
  transactionOriginalSchema,
  transactionSchema,
} from '@/core'
import { sameCurrency } from '../money/mainCurrency'
import { rateInputSchema } from './inputs'

const { type, accountId, transferAccountId, categoryId, date, note } = transactionSchema.shape

const fields = {
  amount: transactionAmountSchema,
  /** The account's. */
  currency: currencyCodeSchema,
  /** Units of the main currency per unit of `currency`. */
  fxRate: rateInputSchema,
  accountId,
  transferAccountId,
  transferAmount: transactionAmountSchema.nullable(),
  transferFxRate: rateInputSchema.nullable(),
  categoryId,
  date,
  note,
  tags: z.array(z.string()),
  original: transactionOriginalSchema.strict().nullable(),
  /** The main currency that `fxRate` was chosen for. */
  pricedIn: currencyCodeSchema,
}

export const newTransactionSchema = z
  .strictObject({
    ...fields,
    type,
    transferAccountId: fields.transferAccountId.default(null),
    transferAmount: fields.transferAmount.default(null),
    transferFxRate: fields.transferFxRate.default(null),
    categoryId: fields.categoryId.default(null),
    note: fields.note.default(null),
    tags: fields.tags.default([]),
    original: fields.original.default(null),
    pricedIn: fields.pricedIn.optional(),
  })
  .refine(
    (entry) => (entry.type === 'transfer' ? isTransfer(entry) : hasNoTransfer(entry)),
    'Invalid transaction: transfer requires transferAccountId (different from accountId), ' +
      'categoryId=null, transferAmount and transferFxRate; ' +
      'income/expense requires all three to be null',
  )
  .refine(({ original, type }) => !original || type !== 'transfer', {
    error: 'original is allowed only on income and expense',
    path: ['original'],
  })
  .refine(({ original, currency }) => !original || !sameCurrency(original.currency, currency), {
    error: 'original currency must differ from the account currency',
    path: ['original'],
  })

export type NewTransaction = z.input<typeof newTransactionSchema>
export type CheckedTransaction = z.output<typeof newTransactionSchema>

export const transactionPatchSchema = z
  .strictObject(fields)
  .partial()
  .refine(({ currency, fxRate }) => currency === undefined || fxRate !== undefined, {
    error: 'changing currency requires a matching fxRate',
    path: ['fxRate'],
  })

export type TransactionPatch = z.input<typeof transactionPatchSchema>

type TransferFields = {
  accountId: string
  transferAccountId: string | null
  transferAmount: number | null
  transferFxRate: string | null
  categoryId: string | null
}

const isTransfer = (entry: TransferFields): boolean =>
  entry.transferAccountId !== null &&
  entry.transferAccountId !== entry.accountId &&
  entry.categoryId === null &&
  entry.transferAmount !== null &&
  entry.transferFxRate !== null

const hasNoTransfer = (entry: TransferFields): boolean =>
  entry.transferAccountId === null && entry.transferAmount === null && entry.transferFxRate === null
