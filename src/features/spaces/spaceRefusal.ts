import type { PlainMessageKey } from '@/i18n'
import { ApiError } from '@/services'

type RefusalKey = Extract<PlainMessageKey, `space.refusal.${string}`>

/** The service tells some refusals apart by their messages alone. */
const CONFLICTS: ReadonlyMap<string, RefusalKey> = new Map([
  ['already a member', 'space.refusal.already-member'],
  ['space is full', 'space.refusal.full'],
  ['membership limit reached', 'space.refusal.membership-limit'],
  ['owner cannot leave', 'space.refusal.owner-cannot-leave'],
  ['owner cannot revoke itself', 'space.refusal.owner-self'],
])

/** What the user reads when a call about a shared budget has failed. */
export function spaceRefusalKey(error: unknown): RefusalKey {
  if (!(error instanceof ApiError)) return 'space.refusal.unknown'
  const { status, messages } = error
  switch (status) {
    case 0:
      return 'space.refusal.network'
    case 403:
      return 'space.refusal.owner-only'
    case 404:
      return messages.includes('invite not found')
        ? 'space.refusal.invalid-code'
        : 'space.refusal.not-found'
    case 409: {
      const known = messages.map((message) => CONFLICTS.get(message)).find(Boolean)
      return known ?? 'space.refusal.unknown'
    }
    case 429:
      return 'space.refusal.too-many'
    default:
      return 'space.refusal.unknown'
  }
}
