import { dismissOverwrite } from '@/data/signals/overwriteNotices'
import { open } from './moves'

export const openNewTransaction = () => open('/transaction/new')

/** Opens a transaction; whoever opens it has seen that another device changed it. */
export function openTransaction(id: string): void {
  dismissOverwrite(id)
  open(`/transaction/${id}`)
}
