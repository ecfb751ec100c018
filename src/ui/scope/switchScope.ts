import type { Scope } from '@/data/scope/scope'
import { chooseScope } from '@/data/spaces/openSpace'
import { errorName } from '@/platform/errorText'

/** Shows another scope at once; that the device could not remember the choice is only logged. */
export async function switchScope(scope: Scope, spaceName: string | null = null): Promise<void> {
  try {
    await chooseScope(scope, spaceName)
  } catch (error) {
    console.warn('[space] выбор бюджета не сохранён', errorName(error))
  }
}
