import { connect, createServer, type Socket } from 'node:net'

/** A device's way to the service, which a test can cut. */
export type Network = {
  url: string
  setOnline(online: boolean): void
  close(): void
}

export async function openNetwork(serviceUrl: string): Promise<Network> {
  const port = Number(new URL(serviceUrl).port)
  const sockets = new Set<Socket>()
  let isOnline = true

  const server = createServer({ noDelay: true }, (inside) => {
    if (!isOnline) {
      inside.destroy()
      return
    }
    const outside = connect({ port, host: '127.0.0.1', noDelay: true })
    for (const [socket, other] of [
      [inside, outside],
      [outside, inside],
    ] as const) {
      sockets.add(socket)
      // A broken connection breaks on both sides; nobody else has to hear of it.
      socket
        .on('error', () => {})
        .on('close', () => {
          sockets.delete(socket)
          other.destroy()
        })
      socket.pipe(other)
    }
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const address = server.address()
  if (address === null || typeof address === 'string') throw new Error('no port')

  function cut(): void {
    for (const socket of sockets) socket.destroy()
  }
  return {
    url: `http://127.0.0.1:${address.port}`,
    setOnline(online) {
      isOnline = online
      if (!online) cut()
    },
    close() {
      cut()
      server.close()
    },
  }
}
