import type { z } from 'zod'
import {
  API_PATHS,
  acceptInviteResponseSchema,
  type acceptInviteSchema,
  createInviteResponseSchema,
  type createSpaceSchema,
  SPACE_PATHS,
  type SpaceContributionResponse,
  spaceContributionResponseSchema,
  type spaceContributionSchema,
} from '@/core'
import { appNow, localDayOf } from '@/i18n'
import { ApiError } from '../request/apiError'
import { proofBody, type ReauthProof } from './reauthProof'
import { request } from './request'

/*
 * Calls for shared spaces. The service alone writes spaces and memberships; what changes comes back
 * through the sync stream.
 */

export async function createSpace(body: z.input<typeof createSpaceSchema>): Promise<void> {
  await request(API_PATHS.spaces, { method: 'POST', body, auth: true })
}

export async function renameSpace(spaceId: string, name: string): Promise<void> {
  await request(SPACE_PATHS.space(spaceId), { method: 'PATCH', body: { name }, auth: true })
}

/** Deletes a space; one that the service no longer knows counts as deleted. */
export async function deleteSpace(spaceId: string, proof: ReauthProof): Promise<void> {
  try {
    const body = proofBody(proof)
    await request(SPACE_PATHS.space(spaceId), { method: 'DELETE', body, auth: true })
  } catch (error) {
    if (!(error instanceof ApiError && error.status === 404)) throw error
  }
}

/** A new invite code for the space. */
export const createInvite = (
  spaceId: string,
): Promise<z.output<typeof createInviteResponseSchema>> =>
  request(SPACE_PATHS.invites(spaceId), {
    method: 'POST',
    auth: true,
    schema: createInviteResponseSchema,
  })

export async function revokeInvites(spaceId: string): Promise<void> {
  await request(SPACE_PATHS.invites(spaceId), { method: 'DELETE', auth: true })
}

/** Joins a space, from the user's own calendar day on. */
export const acceptInvite = (
  body: z.input<typeof acceptInviteSchema>,
): Promise<z.output<typeof acceptInviteResponseSchema>> =>
  request(API_PATHS.acceptInvite, {
    method: 'POST',
    body: { ...body, localDay: localDayOf(appNow()) },
    auth: true,
    schema: acceptInviteResponseSchema,
  })

export async function revokeMember(spaceId: string, userId: string): Promise<void> {
  await request(SPACE_PATHS.member(spaceId, userId), { method: 'DELETE', auth: true })
}

export async function leaveSpace(spaceId: string): Promise<void> {
  await request(SPACE_PATHS.leave(spaceId), { method: 'POST', auth: true })
}

/** Sets the user's monthly contribution to the space. */
export const putSpaceContribution = (
  spaceId: string,
  body: z.input<typeof spaceContributionSchema>,
): Promise<SpaceContributionResponse> =>
  request(SPACE_PATHS.contribution(spaceId), {
    method: 'PUT',
    body,
    auth: true,
    schema: spaceContributionResponseSchema,
  })
