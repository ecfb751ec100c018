import { commands } from './commands'
import { setClock } from './deviceWorld'
import { comeToFront } from './foreground'
import { timedCommands } from './timedCommands'

const deviceCommands = { ...commands, ...timedCommands, setClock, comeToFront }
export type DeviceCommands = typeof deviceCommands

/** One call from the test, and how it went. */
export type CallMessage = { id: number; name: keyof DeviceCommands; args: unknown[] }
export type AnswerMessage = { id: number; result?: unknown; error?: { name: string; text: string } }

process.on('message', async ({ id, name, args }: CallMessage) => {
  let answer: AnswerMessage
  try {
    const command: (...args: never[]) => unknown = deviceCommands[name]
    answer = { id, result: await Reflect.apply(command, null, args) }
  } catch (error) {
    const { name = 'Error', message = String(error) } = error instanceof Error ? error : {}
    answer = { id, error: { name, text: message } }
  }
  process.send?.(answer)
})
