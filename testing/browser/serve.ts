import { existsSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { createServer, type Server } from 'node:http'
import type { Socket } from 'node:net'
import { join } from 'node:path'
import sirv from 'sirv'

type ServeOptions = {
  port?: number
  /** May change the page and the app's own scripts on their way. */
  edit?: (text: string) => string
  /** Whether a file is still on its way to the server, which sends the page in its place. */
  lacks?: (path: string) => boolean
}

/** Serves a built browser edition as users get it: every unknown path answers with the page. */
export async function serveBuild(
  folder: string,
  { port = 0, edit, lacks }: ServeOptions = {},
): Promise<{ url: string; sentBytes(): number; close(): void }> {
  const files = sirv(folder, { single: true, brotli: true, gzip: true })
  const server: Server = createServer(async (request, response) => {
    const { pathname } = new URL(request.url ?? '/', 'http://localhost')
    if (lacks?.(pathname)) {
      // Many servers let browsers keep all that they send for such an address.
      response.setHeader('Cache-Control', 'max-age=31536000, immutable')
      request.url = '/'
      return files(request, response)
    }
    const isScript = pathname.startsWith('/_expo/')
    const isPage = pathname === '/' || !existsSync(join(folder, pathname))
    if (!edit || !(isScript || isPage)) return files(request, response)
    const text = await readFile(join(folder, isScript ? pathname : 'index.html'), 'utf8')
    response.setHeader('Content-Type', isScript ? 'text/javascript' : 'text/html').end(edit(text))
  })
  const sockets: Socket[] = []
  server.on('connection', (socket) => sockets.push(socket))
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject).listen(port, '127.0.0.1', resolve)
  })
  const address = server.address()
  if (address === null || typeof address === 'string') throw new Error('no port')
  return {
    url: `http://localhost:${address.port}`,
    sentBytes: () => sockets.reduce((sum, { bytesWritten }) => sum + bytesWritten, 0),
    close: () => {
      server.closeAllConnections()
      server.close()
    },
  }
}
