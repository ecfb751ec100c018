import { z } from 'zod'

/** Android notification channels. */
export const PUSH_CHANNELS = ['security', 'shared', 'recurring', 'reports'] as const
export type PushChannel = (typeof PUSH_CHANNELS)[number]

/** What a push can be about. */
export const pushKindSchema = z.enum([
  'recurring',
  'partner_spend',
  'new_login',
  'report',
  'space_deleted',
  'password_changed',
  'google_linked',
  'mcp_connected',
])
export type PushKind = z.infer<typeof pushKindSchema>

/** The channel each kind arrives on. */
export const PUSH_KIND_CHANNEL: Readonly<Record<PushKind, PushChannel>> = {
  new_login: 'security',
  partner_spend: 'shared',
  space_deleted: 'shared',
  recurring: 'recurring',
  report: 'reports',
  password_changed: 'security',
  google_linked: 'security',
  mcp_connected: 'security',
}

/** Which pushes a user wants, and whether their texts may show amounts. */
export const pushPreferencesSchema = z.strictObject({
  recurring: z.boolean(),
  partnerSpend: z.boolean(),
  newLogin: z.boolean(),
  reports: z.boolean(),
  showAmounts: z.boolean(),
})
/** The service answers with them in the same form. */
export const pushPreferencesResponseSchema = pushPreferencesSchema
export type PushPreferences = z.infer<typeof pushPreferencesSchema>

/** What holds until the user saves preferences. */
export const PUSH_DEFAULT_PREFERENCES: Readonly<PushPreferences> = {
  recurring: true,
  partnerSpend: true,
  newLogin: true,
  reports: false,
  showAmounts: false,
}

/** The only screens that a tapped push may open. */
export const PUSH_URLS = [
  '/',
  '/sessions',
  '/space',
  '/recurring',
  '/report',
  '/connected-ai',
] as const
export type PushUrl = (typeof PUSH_URLS)[number]

/** Key of the push's data that names the screen to open. */
export const PUSH_DATA_URL_KEY = 'url'

export const PUSH_TOKEN_MAX_LENGTH = 4096
export const pushPlatformSchema = z.enum(['android', 'ios'])

/** Asks for pushes to one device. */
export const registerPushDeviceSchema = z.strictObject({
  platform: pushPlatformSchema,
  token: z
    .string()
    .min(1)
    .max(PUSH_TOKEN_MAX_LENGTH)
    .regex(/^[!-~]*$/),
})

/** Oldest partner's expense that still gives a push. */
export const PARTNER_SPEND_MAX_AGE_DAYS = 3

/** Whether a push may open this path. */
export function isPushUrl(value: unknown): value is PushUrl {
  return PUSH_URLS.some((url) => url === value)
}
