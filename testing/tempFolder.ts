import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/**
 * Gives a run of tests a temporary folder of its own. Its workers are ended before they could remove
 * what they made, so it goes as a whole; KAVRO_KEEP_DEVICES=1 keeps it.
 */
export default function setup(): () => void {
  const folder = mkdtempSync(join(tmpdir(), 'kavro-tests-'))
  Object.assign(process.env, { TMPDIR: folder, TEMP: folder })
  return () => {
    if (!process.env.KAVRO_KEEP_DEVICES) rmSync(folder, { recursive: true, force: true })
  }
}
