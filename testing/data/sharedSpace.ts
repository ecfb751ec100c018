import { spaceContributionSchema } from '@/core'
import { agreementCheckpoint } from '@/data/contributions/agreementCheckpoint'
import { db } from '@/data/database'
import type { NewRecord } from '@/data/schema/records'
import { setSession } from '@/services/session/session'
import { answer, installFakeService } from '@/services/testing/fakeService'
import { openTestData } from './fixture'

export type SharedSpace = Awaited<ReturnType<typeof openSharedSpace>>

/** The device of a space's member, with an account on either side and a service to agree with. */
export async function openSharedSpace() {
  const data = await openTestData({ mainCurrency: 'EUR' })
  const spaceId = await data.addSpace()
  const space = await db.selectFrom('spaces').selectAll().executeTakeFirstOrThrow()
  const mine = await data.add('accounts')
  const ours = await data.add('accounts', { spaceId })
  agreementCheckpoint.set(true)
  let seq = 0
  let time = Date.parse('2026-03-17T11:00:00Z')
  /** The service's clock, on which nothing happens twice at once. */
  const tick = () => {
    time += 1_000
    return new Date(time)
  }
  const service = installFakeService(({ body }) => {
    const { amountMinor, newGeneration, retireTemplateId } = spaceContributionSchema.parse(body)
    if (newGeneration || retireTemplateId) seq += 1
    return answer(200, {
      spaceId,
      userId: data.ownerId,
      amountMinor,
      currency: amountMinor === null ? null : 'EUR',
      answeredAt: tick().toISOString(),
      contributionSeq: seq,
    })
  })
  await setSession({ userId: data.ownerId, email: 'a', accessToken: 'a', refreshToken: 'r' })
  return {
    data,
    space,
    mine,
    ours,
    service,
    async leave() {
      await db.updateTable('spaceMembers').set({ revokedAt: tick() }).execute()
    },
    /** After they have left: the service counts the agreements of each membership anew. */
    async comeBack({ isSynced = true } = {}) {
      seq = 0
      const joinedAt = tick()
      if (isSynced) await data.add('spaceMembers', { spaceId, role: 'member', joinedAt })
    },
    /** A recurring contribution from before the agreement. */
    addLegacy: (fields: Partial<NewRecord<'recurringTransactions'>> = {}) =>
      data.add('recurringTransactions', {
        type: 'contribution',
        amount: 200,
        accountId: mine.id,
        targetAccountId: ours.id,
        autoPost: true,
        nextDate: '2026-03-25',
        ...fields,
      }),
  }
}
