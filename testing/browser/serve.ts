import { createServer, type Server } from 'node:http'
import sirv from 'sirv'

/** Serves a built browser edition as users get it: every unknown path answers with the page. */
export async function serveBuild(
  folder: string,
  port = 0,
): Promise<{ url: string; close(): void }> {
  const files = sirv(folder, { single: true, dev: false })
  const server: Server = createServer((request, response) => files(request, response))
  await new Promise<void>((resolve) => server.listen(port, '127.0.0.1', resolve))
  const address = server.address()
  if (address === null || typeof address === 'string') throw new Error('no port')
  return {
    url: `http://localhost:${address.port}`,
    close: () => {
      server.closeAllConnections()
      server.close()
    },
  }
}
