import { API_PATHS } from '@/core'
import { API_BASE_URL } from '@/services'

/** The address at which AI assistants reach Kavro. */
export const CONNECTOR_URL = API_BASE_URL.replace(/\/+$/, '') + API_PATHS.mcp

/** Has Claude Code connect by a sign-in in the browser. */
export const OAUTH_COMMAND = `claude mcp add --transport http kavro ${CONNECTOR_URL}`

/** Has Claude Code connect by a personal key. */
export const keyCommand = (key: string): string =>
  `${OAUTH_COMMAND} --header "Authorization: Bearer ${key}"`
