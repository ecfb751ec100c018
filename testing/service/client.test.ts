import { randomUUID } from 'node:crypto'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startClientService } from './clientService'
import type { Service } from './server'
import * as client from './wholeClient'

// The app's own client reads every answer strictly, so these calls hold both sides to the contract.

const password = 'longenough'
const email = 'ann@example.com'

let service: Service
beforeAll(async () => {
  service = await startClientService()
  service.control.createAccount({ email, password, emailVerified: false })
  await client.login({ email, password })
})
afterAll(() => service.close())

test('the client rotates its tokens by itself when the access token expires', async () => {
  service.control.expireAccessTokens()
  await expect(client.fetchPersonalEpoch()).resolves.toBe(0)
  expect(await client.listSessions()).toMatchObject([{ current: true }])
})

test('rates, push preferences and sign-in methods', async () => {
  const { date, quotes } = await client.fetchFxRatesOn('2026-03-05')
  expect(date).toBe('2026-03-05')
  expect(quotes.find(({ currency }) => currency === 'USD')?.perUsd).toBe('1')

  const preferences = await client.fetchPushPreferences()
  const changed = { ...preferences, reports: true }
  expect(await client.savePushPreferencesRequest(changed)).toEqual(changed)
  expect(await client.fetchSignInMethods()).toMatchObject({ password: true, google: false })
})

test('reports by e-mail need a verified address, and their link ends them', async () => {
  const order = {
    spaceId: null,
    period: 'week',
    detailed: true,
    timeZone: 'Europe/Belgrade',
  } as const
  const subscribe = () => client.createReportSubscriptionRequest({ ...order, channel: 'email' })
  const lastMail = () => service.control.mails({ email }).at(-1)

  await expect(subscribe()).rejects.toMatchObject({ code: 'email_not_verified' })
  expect(await client.sendEmailVerificationRequest()).toBe('sent')
  const wrong = client.confirmEmailVerificationRequest('000')
  await expect(wrong).rejects.toMatchObject({ code: 'email_code_invalid', attemptsLeft: 4 })
  await client.confirmEmailVerificationRequest(lastMail()?.code ?? '')

  const { id } = await subscribe()
  await expect(subscribe()).rejects.toMatchObject({ code: 'report_subscription_exists' })
  await client.updateReportSubscriptionRequest(id, { timeZone: null })
  expect(await client.fetchReportSubscriptions()).toMatchObject([{ id, timeZone: null }])
  await client.unsubscribeReport(lastMail()?.link?.split('=')[1] ?? '')
  expect(await client.fetchReportSubscriptions()).toEqual([])
})

test('keys and AI clients that ask for access', async () => {
  await expect(client.createMcpKeyRequest('Desk', true, 'wrong')).rejects.toMatchObject({
    code: 'password_invalid',
  })
  const key = await client.createMcpKeyRequest('Desk', true, password)
  const asked = {
    clientName: 'Helper',
    clientHost: 'ai.example',
    redirectTo: 'http://localhost:5/',
  }
  const request = service.control.askConsent(asked)
  expect(await client.fetchOAuthConsent(request)).toMatchObject({ loopback: true })
  const target = await client.postOAuthConsentDecision(request, true, false, password)
  expect(target).toMatch(/^http:\/\/localhost:5\/\?code=/)
  await client.revokeMcpGrantRequest(key.id)
  expect(await client.listMcpGrants()).toMatchObject([{ kind: 'oauth', name: 'Helper' }])
})

test('a space, its contribution terms and its end', async () => {
  const id = randomUUID()
  const space = { id, name: 'Home', currency: 'EUR', displayName: 'Ann' }
  await client.createSpace(space)
  await client.createSpace(space)
  const second = client.createSpace({ ...space, id: randomUUID() })
  await expect(second).rejects.toMatchObject({ messages: ['membership limit reached'] })
  await client.renameSpace(id, 'Flat')
  expect(service.control.rows({ table: 'spaces' })).toMatchObject([{ id, name: 'Flat' }])

  const terms = { amountMinor: 100, currency: 'EUR', newGeneration: true }
  expect(await client.putSpaceContribution(id, terms)).toMatchObject({ contributionSeq: 1 })
  await client.deleteSpace(id, password)
  await client.deleteSpace(id, password)
  expect(service.control.rows({ table: 'space_members' })).toEqual([])
})

test('a deleted account ends the session on its next call', async () => {
  await client.deleteUserAccountRequest(password)
  await expect(client.listSessions()).rejects.toMatchObject({ code: 'account_deleted' })
  expect(client.currentSession.get()).toBeNull()
})
