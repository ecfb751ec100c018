import { z } from 'zod'
import { countSchema, filledTextSchema, uuidSchema } from './basicFields'
import { CLIENT_VERSION_PATTERN, SESSION_PLATFORMS } from './clientInfo'

export const sessionPlatformSchema = z.enum(SESSION_PLATFORMS)
export const sessionOsFamilySchema = z.enum([
  'android',
  'ios',
  'windows',
  'macos',
  'linux',
  'chromeos',
])
export const sessionBrowserFamilySchema = z.enum([
  'chrome',
  'edge',
  'firefox',
  'safari',
  'opera',
  'samsung',
  'yandex',
])
/** Why a session ended. */
export const sessionRevokeReasonSchema = z.enum([
  'logout',
  'user',
  'others',
  'evicted',
  'password_reset',
  'reuse',
  'account',
])

/** The id in the path of a session. */
export const sessionIdParamSchema = uuidSchema

const versionSchema = z.string().regex(CLIENT_VERSION_PATTERN)

/** One sign-in of the account, as the list of sessions shows it. */
export const sessionViewSchema = z.strictObject({
  id: uuidSchema,
  platform: sessionPlatformSchema.nullable(),
  osFamily: sessionOsFamilySchema.nullable(),
  osVersion: versionSchema.nullable(),
  browserFamily: sessionBrowserFamilySchema.nullable(),
  appVersion: versionSchema.nullable(),
  deviceModel: z.string().min(1).max(40).nullable(),
  startedAt: filledTextSchema.nullable(),
  lastActiveAt: filledTextSchema,
  /** Whether it is the session that asks. */
  current: z.boolean(),
})
export type SessionView = z.infer<typeof sessionViewSchema>

export const sessionListResponseSchema = z.strictObject({ sessions: z.array(sessionViewSchema) })
export const revokeOtherSessionsResponseSchema = z.strictObject({ revoked: countSchema })
