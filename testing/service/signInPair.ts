import type { z } from 'zod'
import {
  authResultResponseStrictSchema,
  registerConfirmSchema,
  webAuthResultResponseStrictSchema,
  webRegisterConfirmSchema,
} from '@/core'
import { type Account, type NewAccount, userOf } from './accounts'
import type { Backend } from './backend'
import { giveCookie } from './browser'
import { OtherAnswer, type Route, refuseSaying } from './endpoints'
import type { MailedCodes } from './mailbox'

/** One way to sign in, for phones and, with a cookie in place of the refresh token, for browsers. */
export function signInPair<Input>(
  { anyone, accounts, sessions }: Backend,
  way: {
    path: string
    webPath: string
    takes: z.ZodType<Input>
    webTakes: z.ZodType<Input & { remember: boolean }>
    /** Whose account it is; refuses everybody else. */
    identify(input: Input): Account
  },
): Route[] {
  return [
    anyone('POST', way.path, {
      takes: way.takes,
      gives: authResultResponseStrictSchema,
      does(input, _, { headers }) {
        const account = way.identify(input)
        const tokens = sessions.open(account, headers)
        return { user: userOf(account), tokens, account: accounts.stateOf(account) }
      },
    }),
    anyone('POST', way.webPath, {
      takes: way.webTakes,
      gives: webAuthResultResponseStrictSchema,
      does(input, _, call) {
        const account = way.identify(input)
        const tokens = sessions.open(account, call.headers, input.remember)
        giveCookie(call, tokens.refreshToken, input.remember)
        const { accessToken } = tokens
        return { user: userOf(account), account: accounts.stateOf(account), accessToken }
      },
    }),
  ]
}

/** Creates the account that was asked for, once the code mailed to its address comes back. */
export const confirmByCode = (
  backend: Backend,
  paths: { path: string; webPath: string },
  codes: MailedCodes<NewAccount>,
): Route[] =>
  signInPair(backend, {
    ...paths,
    takes: registerConfirmSchema,
    webTakes: webRegisterConfirmSchema,
    identify({ email, code }) {
      const confirmed = codes.redeem(email, code)
      if (!('order' in confirmed)) return refuseSaying(410, 'wrong or expired code')
      return backend.accounts.create(confirmed.order)
    },
  })

/** The sign-in goes on with a mailed code. */
export function continueWithCode(step: { code?: string; email?: string } = {}): never {
  throw new OtherAnswer(202, step)
}
