import { configureAuth } from '@/services/request/runtime'
import { createMemoryTokenStore } from '@/services/request/tokenStore'
import { type Service, startService } from './server'

/** Starts a stand-in that the app's own client of this process talks to, as on a phone. */
export async function startClientService(): Promise<Service> {
  const service = await startService({ rateDays: 0 })
  configureAuth({
    baseUrl: service.url,
    fetchImpl: (url, init) => fetch(url, init),
    store: createMemoryTokenStore(),
  })
  return service
}
