import { type ChildProcess, fork } from 'node:child_process'
import { appendFileSync, mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { buildNodeProgram } from '../nodeProgram'
import type { AnswerMessage, CallMessage, DeviceCommands as Commands } from './device'
import { openNetwork } from './network'

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

let program: Promise<string> | null = null

type Outcome<Name extends keyof Commands> = Promise<Awaited<ReturnType<Commands[Name]>>>

/** The whole app but its screens, in a process and a folder of its own. */
export type Device = {
  /** Has the app do something, as its screens would. */
  run<Name extends keyof Commands>(name: Name, ...args: Parameters<Commands[Name]>): Outcome<Name>
  setOnline(online: boolean): void
  /**
   * Ends the app in the middle of whatever it does, and starts it again: after some time, if
   * DEVICE_CLOCK gives that in milliseconds.
   */
  restart(settings?: Record<string, string>): Outcome<'bootstrapData'>
  /** Puts a new device in the place of this one, which is gone with all it held. */
  replace(): Outcome<'bootstrapData'>
  close(): Promise<void>
}

/** As on a phone: no wait is shortened, and SQLite runs beside the app. */
export const TRUE_TO_LIFE = { DEVICE_SPEED: '1', DATABASE_THREADS: '1' }

/**
 * Starts a new device that knows only the service's address. Its waits are ten times shorter, unless
 * the settings say otherwise.
 */
export async function openDevice(
  service: { url: string },
  name: string,
  settings: Record<string, string> = {},
): Promise<Device> {
  program ??= buildNodeProgram('sync/device', {
    '@/platform/device': here('./phone.ts'),
    '@/platform/foreground': here('./foreground.ts'),
  })
  const file = await program
  const folder = mkdtempSync(join(tmpdir(), `kavro-${name}-`))
  const network = await openNetwork(service.url)
  const calls = new Map<number, (answer: AnswerMessage) => void>()
  let lastCall = 0
  let app = startProcess()

  function startProcess(changed: Record<string, string> = {}): ChildProcess {
    const started = fork(file, {
      cwd: folder,
      serialization: 'advanced',
      stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
      env: {
        ...process.env,
        EXPO_PUBLIC_KAVRO_API_URL: network.url,
        EXPO_PUBLIC_KAVRO_SYNC_URL: network.url,
        DEVICE_SPEED: '10',
        ...settings,
        ...changed,
      },
    })
    // What the app logs lies beside its data; KAVRO_KEEP_DEVICES=1 keeps both after a failure.
    for (const stream of [started.stdout, started.stderr]) {
      stream?.on('data', (text) => appendFileSync(join(folder, 'log.txt'), text))
    }
    started.on('message', (answer: AnswerMessage) => {
      calls.get(answer.id)?.(answer)
      calls.delete(answer.id)
    })
    started.once('exit', () => {
      for (const [id, settle] of calls) settle({ id, error: { name: 'Ended', text: 'app ended' } })
      calls.clear()
    })
    return started
  }

  async function endProcess(): Promise<void> {
    const ended = new Promise((resolve) => app.once('exit', resolve))
    app.kill('SIGKILL')
    await ended
  }

  function run<Name extends keyof Commands>(
    command: Name,
    ...args: Parameters<Commands[Name]>
  ): Outcome<Name> {
    lastCall += 1
    const call: CallMessage = { id: lastCall, name: command, args }
    return new Promise((resolve, reject) => {
      calls.set(call.id, ({ result, error }) => {
        if (error) reject(Object.assign(new Error(`${name}: ${error.text}`), { name: error.name }))
        // The other process runs this very command.
        else resolve(result as Awaited<ReturnType<Commands[Name]>>)
      })
      app.send(call)
    })
  }

  await run('bootstrapData')
  return {
    run,
    setOnline: network.setOnline,
    async restart(changed) {
      await endProcess()
      app = startProcess(changed)
      return run('bootstrapData')
    },
    async replace() {
      await endProcess()
      for (const file of readdirSync(folder)) rmSync(join(folder, file), { recursive: true })
      app = startProcess()
      return run('bootstrapData')
    },
    async close() {
      await endProcess()
      network.close()
      if (!process.env.KAVRO_KEEP_DEVICES) rmSync(folder, { recursive: true, force: true })
    },
  }
}
