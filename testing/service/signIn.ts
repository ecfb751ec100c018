/*
 * Handles registration, sign-in and password reset. A registration is held with a mailed code
 * until it is confirmed, so no account exists before then; the app and web forms share the same
 * pending registrations. A reset works through a token in a mailed link, held in a map from the
 * request until it is confirmed. Pending codes and reset tokens belong to one call of signInRoutes
 * and are lost with it.
 */
import { randomBytes } from 'node:crypto'
import {
  API_PATHS,
  loginSchema,
  passwordResetConfirmResponseSchema,
  passwordResetConfirmSchema,
  passwordResetRequestSchema,
  RESET_LINK_TOKEN_PARAM,
  RESET_PASSWORD_ROUTE,
  registerResendSchema,
  registerSchema,
  webLoginSchema,
  webRegisterSchema,
} from '@/core'
import { type Account, type NewAccount, signInMethodsOf } from './accounts'
import type { Backend } from './backend'
import { DONE, type Route, refuseSaying } from './endpoints'
import { createMailedCodes } from './mailbox'
import { confirmByCode, continueWithCode, signInPair } from './signInPair'

/** Registration, sign-in and reset with a password. */
export function signInRoutes(backend: Backend): Route[] {
  const { accounts, anyone, mails, sessions, settings } = backend
  const registrations = createMailedCodes<NewAccount>(mails, 'registration')
  const resets = new Map<string, Account>()

  /** A known address gets the same answer, so that nobody can ask who has an account. */
  function register({ email, password, mainCurrency, locale }: NewAccount): never {
    if (accounts.withEmail(email)) mails.send({ to: email, kind: 'already-registered' })
    else registrations.send(email, { email, password, mainCurrency, locale })
    // Both branches end here after their mail, and the never type says that control doesn't come
    // back.
    return continueWithCode()
  }

  return [
    anyone('POST', API_PATHS.register, { takes: registerSchema, gives: DONE, does: register }),
    anyone('POST', API_PATHS.webRegister, {
      takes: webRegisterSchema,
      gives: DONE,
      does: register,
    }),
    anyone('POST', API_PATHS.registerResend, {
      takes: registerResendSchema,
      gives: DONE,
      does: ({ email }) => registrations.resend(email),
    }),

    ...confirmByCode(
      backend,
      { path: API_PATHS.registerConfirm, webPath: API_PATHS.webRegisterConfirm },
      registrations,
    ),

    ...signInPair(backend, {
      path: API_PATHS.login,
      webPath: API_PATHS.webLogin,
      takes: loginSchema,
      webTakes: webLoginSchema,
      identify({ email, password }) {
        const account = accounts.withEmail(email)
        // An unknown address gives undefined, which matches no typed password, so it gets the same
        // refusal as a wrong one.
        return account?.password === password ? account : refuseSaying(401, 'wrong credentials')
      },
    }),

    anyone('POST', API_PATHS.passwordResetRequest, {
      takes: passwordResetRequestSchema,
      gives: DONE,
      does({ email }) {
        const account = accounts.withEmail(email)
        // Ends quietly, with the same answer as for a known address; only the mail is missing.
        if (!account) return
        const token = randomBytes(32).toString('base64url')
        // The account itself is kept, not its address, so the confirmation needs nothing but the
        // token. A second request adds another token beside the first.
        resets.set(token, account)
        const page = `${settings.webOrigin}${RESET_PASSWORD_ROUTE}`
        mails.send({ to: email, kind: 'reset', link: `${page}#${RESET_LINK_TOKEN_PARAM}=${token}` })
      },
    }),
    anyone('POST', API_PATHS.passwordResetConfirm, {
      takes: passwordResetConfirmSchema,
      gives: passwordResetConfirmResponseSchema,
      does({ token, newPassword }) {
        const account = resets.get(token)
        // Removed before the checks, so a token works once at most, whatever comes of it.
        resets.delete(token)
        // The account may have been deleted after the link was mailed.
        if (!account || account.deleted) return refuseSaying(410, 'the link is spent')
        account.password = newPassword
        // Whoever was signed in under the old password is signed out everywhere, and no new
        // session is opened; the user signs in again by one of the methods returned.
        for (const session of sessions.liveOf(account)) session.ended = true
        return { signInMethods: signInMethodsOf(account) }
      },
    }),
  ]
}
