import { z } from 'zod'
import {
  currencyCodeSchema,
  emailSchema,
  emptyBodySchema,
  localeSchema,
  syncedTableSchema,
} from '@/core'
import type { Account } from './accounts'
import type { Assistants } from './assistants'
import type { Backend } from './backend'
import { type Call, endpointsFor, type Route, refuseSaying } from './endpoints'
import { eraseAccount } from './erasure'
import { faultSchema } from './faults'
import type { Sync } from './sync'

/** Every control is also a POST to this path and its name, with its argument as JSON. */
export const CONTROL_PATH = '/control'

const ofAccount = z.strictObject({ email: emailSchema })

/** A control: called directly by tests in this process, by its schema over HTTP. */
function command<Taken extends z.ZodType, Result>(
  takes: Taken,
  does: (input: z.output<Taken>) => Result,
) {
  const run = (input: z.input<Taken>): Result => does(takes.parse(input))
  return Object.assign(run, { takes, does })
}

/** A control that needs no argument. */
const action = <Result>(does: () => Result) =>
  Object.assign(() => does(), { takes: emptyBodySchema, does })

export type Control = ReturnType<typeof createControl>

/** What tests may do behind the service's back. */
export function createControl(
  { accounts, faults, google, mails, rows, sessions }: Backend,
  assistants: Assistants,
  sync: Sync,
) {
  const named = (email: string): Account =>
    accounts.withEmail(email) ?? refuseSaying(404, `no account ${email}`)

  return {
    /** An account without the road through the mailbox. */
    createAccount: command(
      z.strictObject({
        email: emailSchema,
        password: z.string(),
        mainCurrency: currencyCodeSchema.default('EUR'),
        locale: localeSchema.default('en'),
        emailVerified: z.boolean().default(true),
      }),
      ({ emailVerified, ...order }) => {
        const account = accounts.create(order)
        account.emailVerified = emailVerified
        return { id: account.id }
      },
    ),
    /** Removes an account as its owner would, from another device. */
    deleteAccount: command(ofAccount, ({ email }) => eraseAccount(rows, named(email))),
    endSessions: command(ofAccount, ({ email }) => {
      for (const session of sessions.liveOf(named(email))) session.ended = true
    }),
    expireAccessTokens: action(sessions.expireAccessTokens),

    /** What was mailed to an address, the latest last. */
    mails: command(ofAccount, ({ email }) => mails.of(email)),
    /** The ID token that Google would give this person for a nonce. */
    googleIdToken: command(
      z.strictObject({
        email: emailSchema,
        nonce: z.string(),
        emailVerified: z.boolean().default(true),
        hostedDomain: z.string().nullable().default(null),
      }),
      ({ nonce, ...user }) =>
        google.issueToken({ ...user, subject: `google:${user.email}` }, nonce),
    ),
    /** An AI client asks for access; gives the request for the consent page. */
    askConsent: command(
      z.strictObject({ clientName: z.string(), clientHost: z.string(), redirectTo: z.url() }),
      assistants.ask,
    ),

    /** Troubles the next calls of a path. */
    fault: command(faultSchema, faults.order),
    /** How many of these troubles no call has met yet. */
    faultsLeft: action(faults.left),
    clearFaults: action(faults.clear),
    /** Makes the Date header of every answer wrong by this much. */
    shiftDate: command(z.strictObject({ ms: z.number() }), ({ ms }) => {
      faults.dateShiftMs = ms
    }),

    /** Streams tell nothing new until they are released. */
    holdStreams: action(sync.hold),
    releaseStreams: action(sync.release),
    /** Cuts every open stream off in the middle of a line. */
    breakStreams: action(sync.breakStreams),
    /** All rows of a table, whoever may see them. */
    rows: command(z.strictObject({ table: syncedTableSchema }), ({ table }) => rows.find(table)),
  }
}

export function controlRoutes(control: Control): Route[] {
  const tester = endpointsFor(refusePages)
  return Object.entries(control).map(([name, { takes, does }]) =>
    tester('POST', `${CONTROL_PATH}/${name}`, { takes, gives: z.unknown(), does }),
  )
}

/** A page of any origin could reach this address; browsers mark its calls. */
function refusePages({ headers }: Call): void {
  if (headers.origin !== undefined) refuseSaying(403, 'not for web pages')
}
