import { type Service, startService } from '../../testing/service/server'
import { type Device, openDevice, TRUE_TO_LIFE } from '../../testing/sync/openDevice'
import { type Figure, measureAgainst } from './figure'

const ROWS = 100_000
/** Together with their account and its group, 10,000 entries. */
const QUEUED_EXPENSES = 9_998
const UPLOAD_SLOWDOWN = 1.4
const DOWNLOAD_SLOWDOWN = 1.5
const LONGEST_BLOCK_MS = 50

const email = 'ann@kavro.test'
const password = 'long enough'

/** What the app adds to the traffic with the service, and whether its screens freeze meanwhile. */
export async function syncFigures(): Promise<Figure[]> {
  const service = await startService({ rateDays: 1, accessTokenMs: 3_600_000 })
  service.control.createAccount({ email, password })
  const blocks = [await fillAccount(service)]
  const figures = [
    ...(await uploadFigures(service)),
    ...(await downloadFigures(service, (ms) => blocks.push(ms))),
    blockFigure(Math.max(...blocks)),
  ]
  await service.close()
  return figures
}

/** Uploads what is downloaded later; gives the longest block of the event loop. */
async function fillAccount(service: Service): Promise<number> {
  const device = await openDevice(service, 'first', TRUE_TO_LIFE)
  await device.run('signIn', email, password)
  await device.run('queueExpenses', ROWS)
  await device.run('watchLoop')
  await device.run('uploadQueue')
  const block = await device.run('longestBlockMs')
  await device.close()
  return block
}

/**
 * A long queue, against the sync client that reads, posts and removes the same; what comes back down
 * is left out.
 */
async function uploadFigures(service: Service): Promise<Figure[]> {
  const other = { email: 'ben@kavro.test', password }
  service.control.createAccount(other)
  const device = await openDevice(service, 'uploading')
  await device.run('signIn', other.email, password)
  await device.run('queueExpenses', QUEUED_EXPENSES)
  service.control.holdStreams()
  await device.run('uploadQueue')

  const prepare = () => device.run('queueExpenses', QUEUED_EXPENSES)
  const figures = await measureAgainst(
    { name: 'sync client alone', prepare, run: () => device.run('uploadBare') },
    [
      {
        name: 'upload of 10,000 entries',
        limit: UPLOAD_SLOWDOWN,
        prepare,
        run: () => device.run('uploadQueue'),
      },
    ],
    15,
  )
  await device.close()
  return figures
}

/** An account's first download, against a database of the sync client's own. */
function downloadFigures(service: Service, noteBlock: (ms: number) => void): Promise<Figure[]> {
  /** The new device stands ready, and the service tells it nothing before the measured run. */
  function download(connect: 'signIn' | 'connectBare') {
    let device: Device | null = null
    return {
      async prepare() {
        service.control.holdStreams()
        device = await openDevice(service, connect, TRUE_TO_LIFE)
        await device.run(connect, email, password)
        await device.run('watchLoop')
      },
      async run() {
        service.control.releaseStreams()
        const count = await device?.run('firstDownload')
        if (count !== ROWS) throw new Error(`${count} transactions came down`)
      },
      async finish() {
        if (device && connect === 'signIn') noteBlock(await device.run('longestBlockMs'))
        await device?.close()
      },
    }
  }
  return measureAgainst(
    { name: 'sync client alone', ...download('connectBare') },
    [{ name: 'first download of 100,000 rows', limit: DOWNLOAD_SLOWDOWN, ...download('signIn') }],
    3,
  )
}

const blockFigure = (ms: number): Figure => ({
  name: 'longest block of the event loop by the sync',
  ratio: ms / LONGEST_BLOCK_MS,
  limit: 1,
  times: `longest block of the event loop by the sync ${ms.toFixed(1)} ms, goal ${LONGEST_BLOCK_MS} ms`,
})
