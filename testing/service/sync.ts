import { randomBytes } from 'node:crypto'
import type { ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { z } from 'zod'
import { API_PATHS, emptyBodySchema, powerSyncTokenResponseSchema } from '@/core'
import { createListeners } from '@/platform/listeners'
import type { Account } from './accounts'
import type { Backend } from './backend'
import { type Call, endpointsFor, pathPattern, type Route, refuseSaying } from './endpoints'
import { createPulse } from './pulse'
import { createSyncLines } from './syncLines'

const SYNC_STREAM_PATH = '/sync/stream'
const WRITE_CHECKPOINT_PATH = '/write-checkpoint2.json'

const TOKEN_LIFETIME_SEC = 3600
const KEEP_ALIVE_MS = 20_000

const streamRequestSchema = z.object({
  client_id: z.string(),
  buckets: z.array(z.object({ name: z.string(), after: z.string() })),
})

export type Sync = ReturnType<typeof createSync>

/** The sync service: it streams a user's rows to their devices and numbers their uploads. */
export function createSync({ rows, signedIn }: Backend) {
  const tokens = new Map<string, Account>()
  const responses = new Set<ServerResponse>()
  const news = createListeners()
  rows.subscribe(news.tell)

  /** The latest number that each device has asked for. */
  const writeCheckpoints = new Map<string, string>()
  let lastWriteCheckpoint = 0
  let isHeld = false

  function ownerOf({ headers }: Call): Account {
    const token = /^Token (.+)$/.exec(headers.authorization ?? '')?.[1] ?? ''
    const account = tokens.get(token)
    return account && !account.deleted ? account : refuseSaying(401, 'unknown sync token')
  }

  /** Tells a device everything, then every change, for as long as it listens. */
  async function* talk(
    response: ServerResponse,
    account: Account,
    { client_id, buckets }: z.output<typeof streamRequestSchema>,
  ): AsyncGenerator<string> {
    const linesSince = createSyncLines(rows, account.id, buckets)
    const pulse = createPulse()
    const unsubscribe = news.add(pulse.raise)
    response.on('close', pulse.raise)
    responses.add(response)
    try {
      yield line({ token_expires_in: TOKEN_LIFETIME_SEC })
      while (!response.destroyed && !account.deleted) {
        const checkpoint = writeCheckpoints.get(deviceKey(account, client_id)) ?? null
        if (!isHeld) for (const each of linesSince(checkpoint)) yield line(each)
        const isNews = await pulse.wait(KEEP_ALIVE_MS)
        if (!isNews) yield line({ token_expires_in: TOKEN_LIFETIME_SEC })
      }
    } finally {
      unsubscribe()
      responses.delete(response)
    }
  }

  const routes: Route[] = [
    signedIn('GET', API_PATHS.powerSyncToken, {
      takes: emptyBodySchema,
      gives: powerSyncTokenResponseSchema,
      does(_, { account }) {
        const token = randomBytes(24).toString('base64url')
        tokens.set(token, account)
        return { token }
      },
    }),
    {
      method: 'POST',
      path: pathPattern(SYNC_STREAM_PATH),
      answer(call, input) {
        const account = ownerOf(call)
        const request = streamRequestSchema.parse(input)
        return {
          status: 200,
          stream: (response) => Readable.from(talk(response, account, request)).pipe(response),
        }
      },
    },
    endpointsFor(ownerOf)('GET', WRITE_CHECKPOINT_PATH, {
      takes: z.object({ client_id: z.string() }),
      gives: z.object({ data: z.object({ write_checkpoint: z.string() }) }),
      does({ client_id }, account) {
        lastWriteCheckpoint += 1
        const write_checkpoint = String(lastWriteCheckpoint)
        writeCheckpoints.set(deviceKey(account, client_id), write_checkpoint)
        news.tell()
        return { data: { write_checkpoint } }
      },
    }),
  ]

  return {
    routes,

    /** Lets the streams fall behind: until `release` they tell nothing. */
    hold(): void {
      isHeld = true
    },
    release(): void {
      isHeld = false
      news.tell()
    },

    /** Breaks every open stream in the middle of a line. */
    breakStreams(): void {
      for (const response of responses) {
        response.write('{"checkpoint_diff":{"last_op', () => response.destroy())
      }
    },
  }
}

const line = (content: object): string => `${JSON.stringify(content)}\n`

const deviceKey = (account: Account, clientId: string): string => `${account.id}/${clientId}`
