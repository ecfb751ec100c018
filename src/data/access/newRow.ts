import { randomUuid } from '@/platform/random'
import { newUpdatedAt } from '../owner/clock'
import { ownerId } from '../owner/owner'
import type { Scope } from '../scope/scope'
import { spaceIdOf } from './rules'

/** The columns that every new row of the owner begins with. */
export const newOwnRow = (id: string = randomUuid()) => ({
  id,
  userId: ownerId(),
  createdAt: new Date(),
  updatedAt: newUpdatedAt(),
  deletedAt: null,
})

/** The same for a row that belongs to a scope. */
export const newRow = (scope: Scope, id?: string) => ({
  ...newOwnRow(id),
  spaceId: spaceIdOf(scope),
})
