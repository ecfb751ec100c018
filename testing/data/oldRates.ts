import { setSession } from '@/services/session/session'
import { answer, installFakeService } from '@/services/testing/fakeService'
import type { TestData } from './fixture'

/**
 * Signs the owner in to a service that knows what the euro cost on any old day. Something happens
 * on the device while each question is under way.
 */
export async function answerOldRates(data: TestData, meanwhile: () => Promise<unknown>) {
  await data.add('fxRates', { date: '2026-04-01' })
  const service = installFakeService(async ({ path }) => {
    await meanwhile()
    const date = path.slice(-'2026-01-31'.length)
    const quote = { currency: 'EUR', date, perUsd: '0.8', source: 'erapi' }
    return answer(200, { date, quotes: [quote], published: true })
  })
  const tokens = { accessToken: 'access', refreshToken: 'refresh' }
  await setSession({ userId: data.ownerId, email: 'anna@kavro.test', ...tokens })
  return service
}
