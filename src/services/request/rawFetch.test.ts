import { afterEach, expect, it, vi } from 'vitest'
import { answer, installFakeService } from '../testing/fakeService'
import { rawFetch } from './rawFetch'

afterEach(() => {
  vi.useRealTimers()
})

it('sends JSON with the token, and lets a caller replace a header in any letter case', async () => {
  const { calls } = installFakeService(() => answer(204))
  await rawFetch('/crud', {
    method: 'POST',
    body: { a: 1 },
    token: 't',
    headers: { 'content-type': 'text/x', ACCEPT: 'text/y' },
  })
  await rawFetch('/spaces', { method: 'GET', token: '' })
  expect(calls.map(({ headers }) => Object.fromEntries(headers))).toEqual([
    { accept: 'text/y', 'content-type': 'text/x', authorization: 'Bearer t' },
    { accept: 'application/json' },
  ])
  expect(calls[0]?.body).toEqual({ a: 1 })
})

it.each([
  ['', null],
  ['null', null],
  ['{"a":[1]}', { a: [1] }],
  ['<h1>Bad gateway</h1>', '<h1>Bad gateway</h1>'],
])('reads the body %j', async (text, body) => {
  installFakeService(() => new Response(text, { status: 502 }))
  expect(await rawFetch('/x', { method: 'GET' })).toEqual({ status: 502, ok: false, body })
})

const JSON_TYPE = { 'content-type': 'application/json; charset=utf-8' }

it.each([
  ['{"applied":["a","b', JSON_TYPE, 0],
  ['', JSON_TYPE, 0],
  ['', { ...JSON_TYPE, 'content-length': '0' }, 200],
  ['{"applied":[]}', JSON_TYPE, 200],
  ['<h1>Hello', { 'content-type': 'text/html' }, 200],
])('takes %j with %j for an answer of status %i', async (text, headers, status) => {
  installFakeService(() => new Response(text, { headers }))
  expect((await rawFetch('/crud', { method: 'POST' })).status).toBe(status)
})

it.each(['', '{"code":"acc'])('keeps the status of a refusal whose body is %j', async (text) => {
  installFakeService(() => new Response(text, { status: 401, headers: JSON_TYPE }))
  const refusal = { status: 401, ok: false, body: null }
  expect(await rawFetch('/crud', { method: 'POST' })).toEqual(refusal)
})

it('takes nothing that came after the deadline', async () => {
  vi.useFakeTimers()
  // Android ends the body where the deadline cuts it.
  installFakeService(({ signal }) => {
    const cut = new ReadableStream({
      start: (body) => signal?.addEventListener('abort', () => body.close()),
    })
    return new Response(cut)
  })
  const response = rawFetch('/x', { method: 'GET' })
  await vi.advanceTimersByTimeAsync(15_000)
  expect((await response).status).toBe(0)
})

it.each([
  [200, 0],
  [401, 401],
])('gives up on a body that never ends: %i counts as %i', async (sent, status) => {
  vi.useFakeTimers()
  installFakeService(({ signal }) => {
    const endless = new ReadableStream({
      start(body) {
        signal?.addEventListener('abort', () => body.error(signal.reason))
      },
    })
    return new Response(endless, { status: sent })
  })
  const response = rawFetch('/x', { method: 'GET' })
  await vi.advanceTimersByTimeAsync(14_999)
  expect(vi.getTimerCount()).toBe(1)
  await vi.advanceTimersByTimeAsync(1)
  expect(await response).toEqual({ status, ok: false, body: null })
})

it('sends nothing while no service is set', async () => {
  const { calls } = installFakeService(() => answer(200), { baseUrl: '' })
  expect((await rawFetch('/x', { method: 'GET' })).status).toBe(0)
  expect(calls).toEqual([])
})
