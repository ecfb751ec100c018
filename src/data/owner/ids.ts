import { deterministicIdInput, formatDeterministicUuid } from '@/core'
import { sha256Hex } from '@/platform/random'

/** The id that every device gives to the row that these parts describe. */
export async function deterministicId(parts: readonly string[]): Promise<string> {
  return formatDeterministicUuid(await sha256Hex(deterministicIdInput(parts)))
}
