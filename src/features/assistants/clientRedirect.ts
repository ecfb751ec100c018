import { MCP_LOOPBACK_HOSTS } from '@/core'

/**
 * Where the browser may follow a client's return address; null when it must not. Anything but a web
 * page could run in Kavro's name, and plain http is safe only on the user's own machine.
 */
export function safeClientRedirect(address: string): string | null {
  const url = parse(address)
  if (!url || url.username || url.password) return null
  const isOwnMachine = MCP_LOOPBACK_HOSTS.some((host) => host === url.hostname)
  const isSafe = url.protocol === 'https:' || (url.protocol === 'http:' && isOwnMachine)
  return isSafe ? url.href : null
}

function parse(address: string): URL | null {
  try {
    return new URL(address)
  } catch {
    return null
  }
}
