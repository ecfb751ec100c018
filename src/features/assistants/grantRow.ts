/*
 * Turns a grant into the finished, translated texts of its row, so that the components needn't
 * tell keys from clients or format dates.
 */
import type { McpGrantView } from '@/core'
import { type DateLocale, defaultDatePrefs, formatDate, type Translate } from '@/i18n'
import { clientNameLine } from './clientName'

/** What the screen tells about one assistant or key. */
export type GrantRow = {
  /**
   * Passed on unchanged: it keys the row in the list and names the grant to revoke.
   */
  id: string
  title: string
  source: string
  /** Kavro doesn't know who runs the client. */
  unverified: string | null
  access: string
  created: string
  lastUsed: string
}

export function grantRow(
  grant: McpGrantView,
  now: Date,
  locale: DateLocale,
  t: Translate,
): GrantRow {
  const day = (moment: string) => formatDate(moment, 'dayMonthYear', defaultDatePrefs(locale), now)
  const isKey = grant.kind === 'key'
  // The title needs `||`, because a cleaned name can be an empty string, which `??` would let
  // through. A key is never marked as unverified, whatever `verified` says, and a missing hint or
  // host goes into its text as an empty string.
  return {
    id: grant.id,
    title:
      clientNameLine(grant.name) || t(isKey ? 'mcp.grants.unnamedKey' : 'mcp.grants.unnamedApp'),
    source: isKey
      ? t('mcp.grants.keySource', { hint: grant.keyHint ?? '' })
      : t('mcp.grants.appSource', { host: grant.clientHost ?? '' }),
    unverified: isKey || grant.verified ? null : t('mcp.grants.unverified'),
    access: t(grant.canWrite ? 'mcp.grants.accessWrite' : 'mcp.grants.accessRead'),
    created: t('mcp.grants.created', { date: day(grant.createdAt) }),
    lastUsed: grant.lastUsedAt
      ? t('mcp.grants.lastUsed', { date: day(grant.lastUsedAt) })
      : t('mcp.grants.neverUsed'),
  }
}
