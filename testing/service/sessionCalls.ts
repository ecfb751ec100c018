/*
 * Serves token renewal and sign-out, each in two forms, and lets a signed-in user see and end
 * sessions. Apps send the refresh token in the body, while browsers keep it in a cookie; both
 * forms end in the same rotate and endByToken. Sessions are ended by setting their flag, which
 * later calls with their tokens then run into.
 */
import {
  API_PATHS,
  emptyBodySchema,
  refreshSchema,
  revokeOtherSessionsResponseSchema,
  SESSION_PATHS,
  sessionListResponseSchema,
  sessionRevokeProofSchema,
  tokenPairResponseStrictSchema,
  webRefreshResultResponseStrictSchema,
} from '@/core'
import { userOf } from './accounts'
import type { Backend } from './backend'
import { giveCookie, readCookie, takeCookieBack } from './browser'
import { DONE, ID, type Route, refuseSaying } from './endpoints'
import { checkProof } from './proofs'

/** Rotation, sign-out and the list of sessions. */
export function sessionRoutes({ anyone, google, sessions, signedIn }: Backend): Route[] {
  return [
    anyone('POST', API_PATHS.refresh, {
      takes: refreshSchema,
      gives: tokenPairResponseStrictSchema,
      does: ({ refreshToken }, _, call) => sessions.rotate(refreshToken, call).tokens,
    }),
    anyone('POST', API_PATHS.logout, {
      takes: refreshSchema,
      gives: DONE,
      does: ({ refreshToken }) => sessions.endByToken(refreshToken),
    }),
    anyone('POST', API_PATHS.webRefresh, {
      takes: emptyBodySchema,
      gives: webRefreshResultResponseStrictSchema,
      does(_, __, call) {
        const { session, tokens } = sessions.rotate(readCookie(call) ?? '', call)
        // Rotation has spent the token in the old cookie, so the browser must get the new one. The
        // body carries only the access token, which keeps the refresh token out of the page's
        // reach.
        giveCookie(call, tokens.refreshToken, session.remember)
        return { accessToken: tokens.accessToken, user: userOf(session.account) }
      },
    }),
    anyone('POST', API_PATHS.webLogout, {
      takes: emptyBodySchema,
      gives: DONE,
      does(_, __, call) {
        sessions.endByToken(readCookie(call) ?? '')
        // The cookie is taken back even if its token belonged to no session.
        takeCookieBack(call)
      },
    }),

    signedIn('GET', API_PATHS.sessions, {
      takes: emptyBodySchema,
      gives: sessionListResponseSchema,
      does: (_, caller) => ({
        sessions: sessions.liveOf(caller.account).map((session) => ({
          id: session.id,
          ...session.device,
          lastActiveAt: session.lastActiveAt,
          current: session === caller,
        })),
      }),
    }),
    signedIn('POST', API_PATHS.sessionsRevokeOthers, {
      takes: sessionRevokeProofSchema,
      gives: revokeOtherSessionsResponseSchema,
      does(proof, caller) {
        // The proof comes first, so a failed one leaves every session as it was.
        checkProof(google, caller.account, proof)
        const others = sessions.liveOf(caller.account).filter((session) => session !== caller)
        // The filter above has already made a separate array, so the count below stays right after
        // these sessions stop being live.
        for (const session of others) session.ended = true
        return { revoked: others.length }
      },
    }),
    signedIn('DELETE', SESSION_PATHS.session(ID), {
      takes: sessionRevokeProofSchema,
      gives: DONE,
      does(proof, { account }, { ids: [id] }) {
        checkProof(google, account, proof)
        // Searching the account's own live sessions gives a 404 for another user's session and for
        // one that has already ended.
        const session = sessions.liveOf(account).find((each) => each.id === id)
        if (!session) return refuseSaying(404, 'no such session')
        session.ended = true
      },
    }),
  ]
}
