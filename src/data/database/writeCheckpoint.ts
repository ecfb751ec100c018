import { z } from 'zod'
import { NET_QUERY_DEADLINE_MS } from '@/platform/deadlines'
import { authRuntime } from '@/services'

/** The part of the sync client's HTTP client that we use or replace. */
export type SyncRemote = {
  get(path: string, headers?: Record<string, string>): Promise<unknown>
  buildRequest(path: string): Promise<{ url: string; headers: Record<string, string> }>
  invalidateCredentials(): void
}

const answerSchema = z.object({ data: z.object({ write_checkpoint: z.string().min(1) }) })

/**
 * Asks the sync service for the point in its stream that holds all uploads made so far. That takes
 * the road of all the app's requests, and fails when no whole answer has come in time: the sync
 * client cannot disconnect before it has one.
 */
export async function fetchWriteCheckpoint(remote: SyncRemote, path: string): Promise<unknown> {
  const deadline = new AbortController()
  const timer = setTimeout(() => deadline.abort(), NET_QUERY_DEADLINE_MS)
  try {
    let response = await ask(remote, path, deadline.signal)
    // After a sleep the token has expired, which is nothing to tell the user of.
    if (response.status === 401) response = await ask(remote, path, deadline.signal)
    if (!response.ok) throw new Error(`write-checkpoint2: HTTP ${response.status}`)
    const body = answerSchema.safeParse(JSON.parse(await response.text()))
    if (!body.success) throw new Error('write-checkpoint2: в ответе нет data.write_checkpoint')
    return body.data
  } finally {
    clearTimeout(timer)
  }
}

async function ask(remote: SyncRemote, path: string, signal: AbortSignal): Promise<Response> {
  const { url, headers } = await remote.buildRequest(path)
  const response = await authRuntime().fetchImpl(url, { method: 'GET', headers, signal })
  // The client then fetches new credentials for its next request.
  if (response.status === 401) remote.invalidateCredentials()
  return response
}
