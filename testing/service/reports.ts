/*
 * Keeps report subscriptions in a list that lives as long as the routes do. Signed-in calls list,
 * create, change and delete the caller's own entries, while one open call ends a subscription by
 * its secret token. Creating runs through a chain of refusals before anything is stored, and an
 * email subscription then mails out the link that carries the token.
 */
import { randomBytes, randomUUID } from 'node:crypto'
import { z } from 'zod'
import {
  API_PATHS,
  createReportSubscriptionSchema,
  emptyBodySchema,
  isReportUnsubscribeToken,
  maxReportSubscriptions,
  REPORT_PATHS,
  REPORT_REFUSAL_STATUS,
  REPORT_UNSUBSCRIBE_ROUTE,
  REPORT_UNSUBSCRIBE_TOKEN_PARAM,
  type ReportRefusalCode,
  type ReportSubscription,
  reportSubscriptionListResponseSchema,
  reportSubscriptionResponseSchema,
  updateReportSubscriptionSchema,
} from '@/core'
import type { Account } from './accounts'
import type { Backend } from './backend'
import { DONE, ID, type Route, refuse, refuseSaying } from './endpoints'
import { memberOf } from './spaces'

/**
 * Only the view is sent to clients; the token stays beside it, so that a list or an answer never
 * shows it.
 */
type Subscription = { account: Account; unsubscribeToken: string; view: ReportSubscription }

const refuseReport = (code: ReportRefusalCode): never => refuse(REPORT_REFUSAL_STATUS[code], code)

/**
 * The token's form is checked before the handler runs, and a body with further keys is refused.
 */
const unsubscribeSchema = z.strictObject({ token: z.custom<string>(isReportUnsubscribeToken) })

/** Subscriptions to weekly and monthly reports; nothing is ever reported. */
export function reportRoutes({ anyone, mails, rows, settings, signedIn }: Backend): Route[] {
  // Reassigned by both ways of ending a subscription, so the helpers read it anew at each call
  // instead of holding on to an array.
  let subscriptions: Subscription[] = []
  // Accounts are compared by identity, which works because a subscription keeps the very object
  // that its creator's session carried.
  const ofAccount = (account: Account) => subscriptions.filter((each) => each.account === account)
  // Looks among the caller's own subscriptions only, so someone else's id gets the same 404 as an
  // id that doesn't exist.
  const owned = (account: Account, id?: string): Subscription =>
    ofAccount(account).find(({ view }) => view.id === id) ??
    refuseSaying(404, 'subscription not found')

  const requireKnownZone = (timeZone: string | null | undefined): void => {
    try {
      // The constructor throws a RangeError for a zone that the runtime doesn't know, and that is
      // the whole test; the formatter itself is dropped. A missing, null or empty zone passes.
      if (timeZone) new Intl.DateTimeFormat('en', { timeZone })
    } catch {
      refuseSaying(400, 'unknown time zone')
    }
  }

  /** The first mail brings the link that ends the subscription without a sign-in. */
  function mailLink({ account, unsubscribeToken }: Subscription): void {
    const page = `${settings.webOrigin}${REPORT_UNSUBSCRIBE_ROUTE}`
    // The token follows the "#", and browsers don't send that part of an address to the server
    // that delivers the page.
    const link = `${page}#${REPORT_UNSUBSCRIBE_TOKEN_PARAM}=${unsubscribeToken}`
    mails.send({ to: account.email, kind: 'report', link })
  }

  return [
    signedIn('GET', API_PATHS.reportSubscriptions, {
      takes: emptyBodySchema,
      gives: reportSubscriptionListResponseSchema,
      does: (_, { account }) => ofAccount(account).map(({ view }) => view),
    }),
    signedIn('POST', API_PATHS.reportSubscriptions, {
      takes: createReportSubscriptionSchema,
      gives: reportSubscriptionResponseSchema,
      does(order, { account }) {
        requireKnownZone(order.timeZone)
        const { spaceId, channel, period } = order
        // A subscription without a space skips this check. For the rest, a stranger to the space
        // hears "not found", just as for a space that doesn't exist.
        if (spaceId && !memberOf(rows, spaceId, account.id)) refuseSaying(404, 'space not found')
        if (channel === 'email' && !account.emailVerified) refuseReport('email_not_verified')
        const own = ofAccount(account)
        const isSame = ({ view }: Subscription) =>
          view.spaceId === spaceId && view.channel === channel && view.period === period
        // Space, channel and period together make a subscription unique per account. The same
        // space and period by another channel is a separate one.
        if (own.some(isSame)) refuseReport('report_subscription_exists')
        const limit = maxReportSubscriptions(rows.membershipsOf(account.id).length)
        // The count is taken before the new one is added: with a limit of 3, the third is accepted
        // and the fourth refused.
        if (own.length >= limit) refuseReport('report_limit_reached')

        const now = new Date().toISOString()
        const subscription: Subscription = {
          account,
          unsubscribeToken: randomBytes(32).toString('base64url'),
          view: {
            id: randomUUID(),
            ...order,
            lastPeriodKey: now.slice(0, 7),
            createdAt: now,
            updatedAt: now,
          },
        }
        subscriptions.push(subscription)
        if (channel === 'email') mailLink(subscription)
        return subscription.view
      },
    }),
    signedIn('PATCH', REPORT_PATHS.subscription(ID), {
      takes: updateReportSubscriptionSchema,
      gives: reportSubscriptionResponseSchema,
      does(changes, { account }, { ids: [id] }) {
        requireKnownZone(changes.timeZone)
        const subscription = owned(account, id)
        // The channel comes from the stored view, so the subscription must be found before this
        // can be decided.
        if (changes.detailed && subscription.view.channel !== 'email') {
          refuseReport('report_detailed_email_only')
        }
        const updatedAt = new Date().toISOString()
        // Spread order matters: the changes win over the old values, and the new time wins over
        // both. The view is replaced, not altered in place.
        subscription.view = { ...subscription.view, ...changes, updatedAt }
        return subscription.view
      },
    }),
    signedIn('DELETE', REPORT_PATHS.subscription(ID), {
      takes: emptyBodySchema,
      gives: DONE,
      does(_, { account }, { ids: [id] }) {
        const ended = owned(account, id)
        subscriptions = subscriptions.filter((each) => each !== ended)
      },
    }),
    anyone('POST', API_PATHS.reportUnsubscribe, {
      takes: unsubscribeSchema,
      gives: DONE,
      does({ token }) {
        // An unknown or already used token removes nothing and still succeeds, so the link can be
        // followed twice.
        subscriptions = subscriptions.filter((each) => each.unsubscribeToken !== token)
      },
    }),
  ]
}
