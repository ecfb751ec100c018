/*
 * Holds the sessions and their tokens in memory. Opening a session issues a pair of tokens;
 * callerOf turns an access token into its session, and rotate trades a refresh token for a new
 * pair. Every token points to the shared Session object, so setting its ended flag cuts off all of
 * them at once, without searching the maps. Sessions and tokens are not removed when they end,
 * which is how a spent or expired token can still be recognised.
 */
import { randomBytes, randomUUID } from 'node:crypto'
import type { IncomingHttpHeaders } from 'node:http'
import {
  ACCOUNT_DELETED,
  CLIENT_INFO_HEADER,
  isRotationAttemptId,
  parseClientInfo,
  ROTATION_ATTEMPT_HEADER,
  type SessionView,
} from '@/core'
import type { Account } from './accounts'
import { type Call, refuse, refuseSaying } from './endpoints'

export type Session = {
  readonly id: string
  readonly account: Account
  /** Whether a browser keeps the sign-in when it closes. */
  readonly remember: boolean
  readonly device: Omit<SessionView, 'id' | 'lastActiveAt' | 'current'>
  lastActiveAt: string
  ended: boolean
  pushToken: string | null
}

export type Tokens = { accessToken: string; refreshToken: string }

/** A refresh token, and once it is spent the attempt that spent it and what that attempt got. */
type RefreshToken = { session: Session; spent: { attempt: string | null; tokens: Tokens } | null }

export type Sessions = ReturnType<typeof createSessions>

export function createSessions(accessTokenMs: number) {
  const sessions = new Set<Session>()
  // Entries outlive their expiry, so callerOf can tell an expired token from an unknown one.
  const accessTokens = new Map<string, { session: Session; expiresMs: number }>()
  const refreshTokens = new Map<string, RefreshToken>()

  // Earlier access tokens of the session stay valid until their own time runs out; a rotation
  // doesn't withdraw them.
  function issueTokens(session: Session): Tokens {
    const tokens = { accessToken: secret(), refreshToken: secret() }
    accessTokens.set(tokens.accessToken, { session, expiresMs: Date.now() + accessTokenMs })
    refreshTokens.set(tokens.refreshToken, { session, spent: null })
    return tokens
  }

  return {
    open(account: Account, headers: IncomingHttpHeaders, remember = true): Tokens {
      const session: Session = {
        id: randomUUID(),
        account,
        remember,
        device: deviceOf(headers),
        lastActiveAt: new Date().toISOString(),
        ended: false,
        pushToken: null,
      }
      sessions.add(session)
      return issueTokens(session)
    },

    /** The session that a signed-in call belongs to. */
    callerOf({ headers }: Call): Session {
      // A missing header or another scheme gives an empty token, which is looked up like any
      // other.
      const token = /^Bearer (.+)$/.exec(headers.authorization ?? '')?.[1] ?? ''
      const access = accessTokens.get(token)
      if (!access) return refuseSaying(401, 'unknown access token')
      // Checked before expiry, so a deleted account or an ended session is reported as such even
      // when the token is old too.
      requireLive(access.session)
      if (access.expiresMs <= Date.now()) refuseSaying(401, 'the access token has expired')
      access.session.lastActiveAt = new Date().toISOString()
      return access.session
    },

    /**
     * Replaces both tokens. A spent token is answered again when the same attempt sends it, since its
     * first answer was lost; in anyone else's hands it is stolen, and the session ends.
     */
    rotate(token: string, { headers }: Call): { session: Session; tokens: Tokens } {
      const attempt = attemptOf(headers)
      const known = refreshTokens.get(token)
      if (!known) return refuseSaying(401, 'unknown refresh token')
      const { session } = known
      requireLive(session)
      // The new pair is stored with the attempt that caused it. If attempt A spends the token and
      // its answer is lost, A's repeat gets that same pair; attempt B would end the session.
      // Without an attempt id a token can be used just once, since null never counts as a repeat.
      if (known.spent === null) known.spent = { attempt, tokens: issueTokens(session) }
      else if (attempt === null || known.spent.attempt !== attempt) {
        // Set before the refusal, which throws; the other way round the session would live on.
        session.ended = true
        refuseSaying(401, 'the refresh token was used before')
      }
      return { session, tokens: known.spent.tokens }
    },

    /** Ends the session that a refresh token, even a spent one, belongs to. */
    endByToken(token: string): void {
      const session = refreshTokens.get(token)?.session
      if (session) session.ended = true
    },

    liveOf: (account: Account): Session[] =>
      [...sessions].filter((session) => session.account === account && !session.ended),

    expireAccessTokens(): void {
      // Zero lies in the past for any clock reading, so callerOf answers "expired". Refresh tokens
      // are left alone, and a client can still renew.
      for (const access of accessTokens.values()) access.expiresMs = 0
    },
  }
}

/** Short, for a phone keeps several refresh tokens in one small entry. */
const secret = (): string => randomBytes(24).toString('base64url')

/**
 * Deletion is tested first, because a deleted account's clients need that code even if their
 * session has ended as well.
 */
function requireLive({ account, ended }: Session): void {
  if (account.deleted) refuse(401, ACCOUNT_DELETED)
  if (ended) refuseSaying(401, 'the session has ended')
}

function attemptOf(headers: IncomingHttpHeaders): string | null {
  // A header can be absent or malformed; both count as no attempt, which gives up the right to a
  // repeated answer.
  const attempt = headers[ROTATION_ATTEMPT_HEADER]
  return typeof attempt === 'string' && isRotationAttemptId(attempt) ? attempt : null
}

/**
 * The first match wins, so order matters: Edge also names Chrome and Safari, and Chrome also names
 * Safari.
 */
const BROWSERS = [
  [/Edg\//, 'edge'],
  [/Firefox\//, 'firefox'],
  [/Chrome\//, 'chrome'],
  [/Safari\//, 'safari'],
] as const

/**
 * Android comes before Linux and iPhone before Mac OS, since the agents of those phones usually
 * contain the later names too.
 */
const SYSTEMS = [
  [/Android/, 'android'],
  [/iPhone|iPad/, 'ios'],
  [/Windows/, 'windows'],
  [/Mac OS/, 'macos'],
  [/Linux/, 'linux'],
] as const

function deviceOf(headers: IncomingHttpHeaders): Session['device'] {
  const header = headers[CLIENT_INFO_HEADER]
  const info = parseClientInfo(typeof header === 'string' ? header : null)
  const agent = headers['user-agent'] ?? ''
  const told = <Name>(table: readonly (readonly [RegExp, Name])[]): Name | null =>
    table.find(([pattern]) => pattern.test(agent))?.[1] ?? null
  // An app names its own platform, which then serves as the system, and it has no browser. Only
  // for the web is the user agent consulted, with null where no pattern fits.
  const phone = info.platform === 'web' ? null : info.platform
  return {
    ...info,
    osFamily: phone ?? told(SYSTEMS),
    browserFamily: phone ? null : told(BROWSERS),
    startedAt: new Date().toISOString(),
  }
}
