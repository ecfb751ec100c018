import { NET_QUERY_DEADLINE_MS } from '@/platform/deadlines'
import { authRuntime } from '@/services'

type SyncAnswer = { ok: boolean; status: number; text: string }

/**
 * A GET to the sync service through the app's own HTTP client. It fails when no whole answer has
 * come in time: the sync client cannot disconnect before it has one.
 */
export async function getFromSyncService(
  url: string,
  headers: Record<string, string>,
): Promise<SyncAnswer> {
  const deadline = new AbortController()
  const timer = setTimeout(() => deadline.abort(), NET_QUERY_DEADLINE_MS)
  try {
    const { signal } = deadline
    const response = await authRuntime().fetchImpl(url, { method: 'GET', headers, signal })
    return { ok: response.ok, status: response.status, text: await response.text() }
  } finally {
    clearTimeout(timer)
  }
}
