/*
 * Turns a list of routes into a Node request listener. Each request gets its reply headers, then
 * may take an ordered fault, then has its input read and handed to the first route that matches.
 * Refusals arrive as thrown `OtherAnswer` errors and become ordinary replies, which `sendReply`
 * writes as a stream, an empty answer or JSON.
 */
import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http'
import { corsHeaders } from './browser'
import { type Call, OtherAnswer, type Reply, type Route, refuseSaying } from './endpoints'
import type { Faults } from './faults'

/** Answers HTTP requests with the routes, unless a test has ordered a fault. */
export function createListener(
  routes: readonly Route[],
  faults: Faults,
  webOrigin: string,
): RequestListener {
  return async (request, response) => {
    const { pathname, searchParams } = new URL(request.url ?? '/', 'http://service')
    const { method = 'GET', headers } = request
    const replyHeaders: Call['replyHeaders'] = {
      ...corsHeaders(headers.origin, webOrigin),
      // A date out of a cache would tell the client a wrong time.
      'Cache-Control': 'no-store',
      Date: new Date(Date.now() + faults.dateShiftMs).toUTCString(),
    }
    const send = (reply: Reply) => sendReply(response, replyHeaders, reply)
    // Answered before a fault is taken, so a browser's preflight does not use up one meant for the
    // real call.
    if (method === 'OPTIONS') return send({ status: 204 })

    const fault = faults.take(pathname)
    // Returns before the body is read or a route runs, so nothing changes in the service.
    if (fault && 'status' in fault) return send(fault)
    // The route gets the same `replyHeaders` object that `send` uses, so headers it adds reach the
    // client.
    const call = { method, path: pathname, headers, replyHeaders }
    const reply = await answerTo(routes, call, () =>
      method === 'GET' ? Object.fromEntries(searchParams) : readJson(request),
    )
    // The route has already run by now, so these faults affect just the answer. For "silent" no
    // branch writes anything and the connection stays open.
    if (fault && 'delayMs' in fault) setTimeout(send, fault.delayMs, reply)
    else if (fault?.answer === 'lost') request.socket.destroy()
    else if (fault?.answer !== 'silent') send(reply)
  }
}

async function answerTo(
  routes: readonly Route[],
  call: Omit<Call, 'ids'>,
  readInput: () => unknown,
): Promise<Reply> {
  try {
    // Read before a route is sought, so broken JSON gets a 400 even on an unknown path.
    const input = await readInput()
    for (const route of routes) {
      const match = route.method === call.method && route.path.exec(call.path)
      // The first match element is the whole path, the rest are the ids: a path with two `:id`
      // parts gives two entries.
      if (match) return route.answer({ ...call, ids: match.slice(1) }, input)
    }
    return refuseSaying(404, `no ${call.method} ${call.path} here`)
  } catch (error) {
    // Its `status` and `body` already have the shape of a `Reply`.
    if (error instanceof OtherAnswer) return error
    // A mistake of this stand-in itself, such as an answer that breaks the contract.
    console.error(`[service] ${call.method} ${call.path}`, error)
    return { status: 500, body: { message: 'the stand-in service failed' } }
  }
}

/** No body counts as an empty one, since some calls send none. */
async function readJson(request: IncomingMessage): Promise<unknown> {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk)
  // Decoded after joining, since a character of several bytes may be split between two chunks.
  const text = Buffer.concat(chunks).toString('utf8')
  if (text === '') return {}
  try {
    return JSON.parse(text)
  } catch {
    return refuseSaying(400, 'the body is no JSON')
  }
}

function sendReply(
  response: ServerResponse,
  headers: Call['replyHeaders'],
  { status, body, stream }: Reply,
): void {
  if (stream) {
    response.writeHead(status, { ...headers, 'Content-Type': 'application/x-ndjson' })
    // The stream must end the response itself; nothing here does so afterwards.
    stream(response)
  } else if (body === undefined) {
    response.writeHead(status, headers).end()
  } else {
    response
      .writeHead(status, { ...headers, 'Content-Type': 'application/json' })
      .end(JSON.stringify(body))
  }
}
