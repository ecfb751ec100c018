import { type Service, startService } from '../../testing/service/server'
import { type Device, openDevice, TRUE_TO_LIFE } from '../../testing/sync/openDevice'
import { type Figure, figureOf, measureAgainst } from './figure'

const ROWS = 100_000
/** Together with their account and its group, 10,000 entries. */
const QUEUED_EXPENSES = 9_998
const UPLOAD_SLOWDOWN = 1.4
const DOWNLOAD_SLOWDOWN = 1.5
const LONGER_BLOCKS = 1.8

const email = 'ann@kavro.test'
const password = 'long enough'

/** What the app adds to the traffic with the service, and whether its screens freeze meanwhile. */
export async function syncFigures(): Promise<Figure[]> {
  const service = await startService({ rateDays: 1, accessTokenMs: 3_600_000 })
  service.control.createAccount({ email, password })
  await fillAccount(service)
  const figures = [...(await uploadFigures(service)), ...(await downloadFigures(service))]
  await service.close()
  return figures
}

/** Uploads what is downloaded later. */
async function fillAccount(service: Service): Promise<void> {
  const device = await openDevice(service, 'first', TRUE_TO_LIFE)
  await device.run('signIn', email, password)
  await device.run('queueExpenses', ROWS)
  await device.run('uploadQueue')
  await device.close()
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

  const blocks: Blocks = { app: [], alone: [] }
  const upload = (by: keyof Blocks, command: 'uploadQueue' | 'uploadBare') => ({
    async prepare() {
      await device.run('queueExpenses', QUEUED_EXPENSES)
      await device.run('watchLoop')
    },
    run: () => device.run(command),
    finish: async () => blocks[by].push(await device.run('longestBlockMs')),
  })
  const figures = await measureAgainst(
    { name: 'sync client alone', ...upload('alone', 'uploadBare') },
    [{ name: 'upload of 10,000 entries', limit: UPLOAD_SLOWDOWN, ...upload('app', 'uploadQueue') }],
    15,
  )
  await device.close()
  return [...figures, blockFigure('upload', blocks)]
}

/** An account's first download, against a database of the sync client's own. */
async function downloadFigures(service: Service): Promise<Figure[]> {
  const blocks: Blocks = { app: [], alone: [] }
  /** The new device stands ready, and the service tells it nothing before the measured run. */
  function download(by: keyof Blocks, connect: 'signIn' | 'connectBare') {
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
        if (device) blocks[by].push(await device.run('longestBlockMs'))
        await device?.close()
      },
    }
  }
  const figures = await measureAgainst(
    { name: 'sync client alone', ...download('alone', 'connectBare') },
    [
      {
        name: 'first download of 100,000 rows',
        limit: DOWNLOAD_SLOWDOWN,
        ...download('app', 'signIn'),
      },
    ],
    3,
  )
  return [...figures, blockFigure('first download', blocks)]
}

/** The longest block of the event loop in each run, in milliseconds. */
type Blocks = { app: number[]; alone: number[] }

/** A busy machine lengthens all blocks, so the app's are held against those of the sync client. */
const blockFigure = (work: string, { app, alone }: Blocks): Figure =>
  figureOf(
    { name: `longest block of the event loop by the ${work}`, limit: LONGER_BLOCKS, turns: app },
    { name: 'sync client alone', turns: alone },
  )
