import type { z } from 'zod'
import {
  API_PATHS,
  type createReportSubscriptionSchema,
  emailVerificationConfirmResponseSchema,
  emailVerificationSendResponseSchema,
  REPORT_PATHS,
  type ReportSubscription,
  reportSubscriptionListResponseSchema,
  reportSubscriptionResponseSchema,
  type updateReportSubscriptionSchema,
} from '@/core'
import { request } from './request'

/*
 * Calls for reports sent by e-mail or push, and for the verified address that e-mails need.
 */

export const fetchReportSubscriptions = (): Promise<ReportSubscription[]> =>
  request(API_PATHS.reportSubscriptions, {
    method: 'GET',
    auth: true,
    schema: reportSubscriptionListResponseSchema,
  })

export const createReportSubscriptionRequest = (
  body: z.input<typeof createReportSubscriptionSchema>,
): Promise<ReportSubscription> =>
  request(API_PATHS.reportSubscriptions, {
    method: 'POST',
    body,
    auth: true,
    schema: reportSubscriptionResponseSchema,
  })

export const updateReportSubscriptionRequest = (
  id: string,
  body: z.input<typeof updateReportSubscriptionSchema>,
): Promise<ReportSubscription> =>
  request(REPORT_PATHS.subscription(id), {
    method: 'PATCH',
    body,
    auth: true,
    schema: reportSubscriptionResponseSchema,
  })

export async function deleteReportSubscriptionRequest(id: string): Promise<void> {
  await request(REPORT_PATHS.subscription(id), { method: 'DELETE', auth: true })
}

/** Ends a subscription by the token of its e-mail's link, without a session. */
export async function unsubscribeReport(token: string): Promise<void> {
  await request(API_PATHS.reportUnsubscribe, { method: 'POST', body: { token }, auth: false })
}

/** Mails a code to the account's address, unless it is verified already. */
export async function sendEmailVerificationRequest(): Promise<'sent' | 'already_verified'> {
  const schema = emailVerificationSendResponseSchema
  const path = API_PATHS.emailVerificationSend
  return (await request(path, { method: 'POST', auth: true, schema })).status
}

export async function confirmEmailVerificationRequest(code: string): Promise<void> {
  await request(API_PATHS.emailVerificationConfirm, {
    method: 'POST',
    body: { code },
    auth: true,
    schema: emailVerificationConfirmResponseSchema,
  })
}
