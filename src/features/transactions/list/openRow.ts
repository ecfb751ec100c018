import { contributionOf } from '@/core'
import type { TransactionRecord } from '@/data/schema/records'
import { openContribution } from '@/shell/navigation/space'
import { openTransaction } from '@/shell/navigation/transactions'

/** Opens what a press on a row leads to: a half of a contribution is only changed with the other. */
export function openRow(tx: TransactionRecord): void {
  const contribution = contributionOf(tx)
  if (contribution === null) openTransaction(tx.id)
  else openContribution(contribution, tx.userId)
}
