import type { CivilDay } from '@/core'
import { open } from './moves'

export const openRecurringList = () => open('/recurring')
export const openNewRecurring = () => open('/recurring/new')
export const openRecurring = (id: string) => open(`/recurring/${id}`)

/** Opens one due occurrence of a template. */
export const openConfirmOccurrence = (templateId: string, day: CivilDay) =>
  open(`/recurring/confirm?id=${encodeURIComponent(templateId)}&day=${day}`)
