import { fieldOf } from '@/core'
import { readJson } from '@/platform/readJson'

/**
 * The revision of this app's writes. Every queued write carries it, together with the personal-data
 * epoch of its moment, as a JSON object held in the text "metadata" of the entry's data.
 */
export const WRITER_REV = 2

/** The personal-data epoch that the settings rows carry. */
export const LOCAL_EPOCH_SQL = 'SELECT coalesce(max(personal_epoch), 0) AS epoch FROM user_settings'

/** The highest personal-data epoch that this device knows: the stamp of a write made now. */
export const STAMP_EPOCH_SQL = `SELECT max(
  (SELECT coalesce(max(personal_epoch), 0) FROM user_settings),
  (SELECT coalesce(max(known_epoch), 0) FROM personal_epoch_state)
)`

/**
 * SQL for the metadata in an entry's data (`data` names its column) as a JSON object to add keys
 * to. What is missing or no object counts as an empty one.
 */
export function soundMetadataSql(data: string): string {
  const metadata = `json_extract(${data}, '$.metadata')`
  return `CASE WHEN json_valid(${metadata})
    THEN CASE json_type(${metadata}) WHEN 'object' THEN ${metadata} ELSE '{}' END
    ELSE '{}' END`
}

/** The epoch with which a queued write was stamped; null when it bears no sound stamp. */
export function stampedEpoch(metadata: unknown): number | null {
  const epoch = field(metadata, 'personal_epoch')
  return epoch !== null && epoch >= 0 ? epoch : null
}

/** The revision of the app that queued a write; 0 for one that didn't say. */
export function writerRev(metadata: unknown): number {
  const revision = field(metadata, 'writer_rev')
  return revision !== null && revision > 0 ? revision : 0
}

/** A whole number in the metadata of a queued write. */
function field(metadata: unknown, name: string): number | null {
  const parsed = typeof metadata === 'string' ? parse(metadata) : metadata
  const value = fieldOf(parsed, name)
  return typeof value === 'number' && Number.isInteger(value) ? value : null
}

/** Neighbours in the queue mostly bear the same text, and each is asked for several fields. */
let lastParsed: { text: string; value: unknown } = { text: '', value: null }

function parse(text: string): unknown {
  if (text !== lastParsed.text) lastParsed = { text, value: readJson(text) }
  return lastParsed.value
}
