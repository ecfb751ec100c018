import { randomInt, randomUUID } from 'node:crypto'
import {
  API_PATHS,
  acceptInviteResponseSchema,
  acceptInviteSchema,
  createInviteResponseSchema,
  createSpaceSchema,
  emptyBodySchema,
  INVITE_CODE_ALPHABET,
  INVITE_CODE_LENGTH,
  INVITE_TTL_MS,
  reauthProofSchema,
  renameSpaceSchema,
  SPACE_MAX_MEMBERS,
  SPACE_MAX_MEMBERSHIPS_PER_USER,
  SPACE_PATHS,
} from '@/core'
import type { Backend } from './backend'
import { DONE, ID, type Route, refuseSaying } from './endpoints'
import { checkProof } from './proofs'
import { freshTimestamps, type Row, type Rows } from './rows'

/** Shared spaces, their members and invites. The client knows refusals by the exact messages. */
export function spaceRoutes({ google, rows, signedIn }: Backend): Route[] {
  const invites = new Map<string, { spaceId: string; expiresMs: number }>()

  function join(spaceId: string, userId: string, role: string, name: string, day?: string): void {
    const { created_at, ...timestamps } = freshTimestamps()
    rows.put('space_members', {
      id: randomUUID(),
      space_id: spaceId,
      user_id: userId,
      role,
      display_name: name,
      joined_at: created_at,
      joined_day: day ?? created_at.slice(0, 10),
      contribution_amount: null,
      contribution_currency: null,
      contribution_answered_at: null,
      contribution_seq: 0,
      revoked_at: null,
      created_at,
      ...timestamps,
    })
  }

  const end = (member: Row): void =>
    rows.patch('space_members', member, { revoked_at: new Date().toISOString() })

  const requireRoomFor = (userId: string): void => {
    if (rows.membershipsOf(userId).length >= SPACE_MAX_MEMBERSHIPS_PER_USER) {
      refuseSaying(409, 'membership limit reached')
    }
  }

  /** The space, for its owner alone. */
  function ownedSpace(spaceId: string, userId: string): Row {
    const space = rows.get('spaces', spaceId)
    if (!space || !memberOf(rows, spaceId, userId)) return refuseSaying(404, 'space not found')
    return space.owner_user_id === userId ? space : refuseSaying(403, 'only the owner may do this')
  }

  function revokeInvites(spaceId: string): void {
    for (const [code, invite] of invites) if (invite.spaceId === spaceId) invites.delete(code)
  }

  return [
    signedIn('POST', API_PATHS.spaces, {
      takes: createSpaceSchema,
      gives: DONE,
      does({ id, name, currency, displayName }, { account }) {
        // The client repeats a request whose answer it missed.
        if (rows.get('spaces', id)?.owner_user_id === account.id) return
        if (rows.get('spaces', id)) refuseSaying(409, 'the id is taken')
        requireRoomFor(account.id)
        const space = { id, owner_user_id: account.id, name, currency: currency.toUpperCase() }
        rows.put('spaces', { ...space, ...freshTimestamps() })
        join(id, account.id, 'owner', displayName)
      },
    }),
    signedIn('PATCH', SPACE_PATHS.space(ID), {
      takes: renameSpaceSchema,
      gives: DONE,
      does: ({ name }, { account }, { ids: [id = ''] }) =>
        rows.patch('spaces', ownedSpace(id, account.id), { name }),
    }),
    signedIn('DELETE', SPACE_PATHS.space(ID), {
      takes: reauthProofSchema,
      gives: DONE,
      does(proof, { account }, { ids: [id = ''] }) {
        ownedSpace(id, account.id)
        checkProof(google, account, proof)
        revokeInvites(id)
        removeSpace(rows, id)
      },
    }),

    signedIn('POST', SPACE_PATHS.invites(ID), {
      takes: emptyBodySchema,
      gives: createInviteResponseSchema,
      does(_, { account }, { ids: [id = ''] }) {
        ownedSpace(id, account.id)
        if (membersOf(rows, id).length >= SPACE_MAX_MEMBERS) refuseSaying(409, 'space is full')
        revokeInvites(id)
        const code = inviteCode()
        const expiresMs = Date.now() + INVITE_TTL_MS
        invites.set(code, { spaceId: id, expiresMs })
        return { code, expiresAt: new Date(expiresMs).toISOString() }
      },
    }),
    signedIn('DELETE', SPACE_PATHS.invites(ID), {
      takes: emptyBodySchema,
      gives: DONE,
      does: (_, { account }, { ids: [id = ''] }) => revokeInvites(ownedSpace(id, account.id).id),
    }),
    signedIn('POST', API_PATHS.acceptInvite, {
      takes: acceptInviteSchema,
      gives: acceptInviteResponseSchema,
      does({ code, displayName, localDay }, { account }) {
        const invite = invites.get(code)
        if (!invite || invite.expiresMs <= Date.now()) return refuseSaying(404, 'invite not found')
        const { spaceId } = invite
        if (memberOf(rows, spaceId, account.id)) refuseSaying(409, 'already a member')
        if (membersOf(rows, spaceId).length >= SPACE_MAX_MEMBERS) refuseSaying(409, 'space is full')
        requireRoomFor(account.id)
        invites.delete(code)
        join(spaceId, account.id, 'member', displayName, localDay)
        return { spaceId }
      },
    }),

    signedIn('DELETE', SPACE_PATHS.member(ID, ID), {
      takes: emptyBodySchema,
      gives: DONE,
      does(_, { account }, { ids: [id = '', userId = ''] }) {
        ownedSpace(id, account.id)
        if (userId === account.id) refuseSaying(409, 'owner cannot revoke itself')
        end(memberOf(rows, id, userId) ?? refuseSaying(404, 'member not found'))
      },
    }),
    signedIn('POST', SPACE_PATHS.leave(ID), {
      takes: emptyBodySchema,
      gives: DONE,
      does(_, { account }, { ids: [id = ''] }) {
        const member = memberOf(rows, id, account.id) ?? refuseSaying(404, 'space not found')
        if (member.role === 'owner') refuseSaying(409, 'owner cannot leave')
        end(member)
      },
    }),
  ]
}

const membersOf = (rows: Rows, spaceId: string): Row[] =>
  rows.find('space_members', { space_id: spaceId, revoked_at: null, deleted_at: null })

/** A user's live membership of a space. */
export const memberOf = (rows: Rows, spaceId: string, userId: string): Row | undefined =>
  membersOf(rows, spaceId).find((member) => member.user_id === userId)

/** Removes a space with all its rows; what members gave to it stays with them as plain expenses. */
export function removeSpace(rows: Rows, spaceId: string): void {
  for (const { contribution_id: pair } of rows.find('transactions', { space_id: spaceId })) {
    if (!pair) continue
    for (const half of rows.find('transactions', { contribution_id: pair, space_id: null })) {
      rows.patch('transactions', half, { contribution_id: null })
    }
  }
  rows.removeAll({ space_id: spaceId })
  rows.remove('spaces', spaceId)
}

function inviteCode(): string {
  const character = () => INVITE_CODE_ALPHABET.charAt(randomInt(INVITE_CODE_ALPHABET.length))
  return Array.from({ length: INVITE_CODE_LENGTH }, character).join('')
}
