/*
 * Builds the endpoints through which a Google identity signs in, signs up, gets linked to an
 * account or is taken off it. A client first fetches a nonce, then sends it back with an ID token;
 * the answer is an account, or a refusal that may carry a ticket for the next step. Tickets live
 * in the shared `google` object and sign-ups awaiting a mailed code in `signUps`, so one request
 * can pick up where another stopped. Signed-in callers can also list their sign-in methods, and
 * connect or unlink Google after proving who they are.
 */
import {
  API_PATHS,
  emptyBodySchema,
  GOOGLE_EMAIL_CODE_SENT,
  googleConnectSchema,
  googleLinkSchema,
  googleNonceResponseSchema,
  googleSignInSchema,
  googleSignupSchema,
  googleStatusResponseSchema,
  googleVouchesForEmail,
  type Locale,
  PASSWORD_INVALID,
  reauthProofSchema,
  signInMethodsResponseSchema,
  webGoogleLinkSchema,
  webGoogleSignInSchema,
  webGoogleSignupSchema,
} from '@/core'
import { type Account, linkTo, type NewAccount, signInMethodsOf } from './accounts'
import type { Backend } from './backend'
import { type Route, refuse, refuseSaying } from './endpoints'
import { type GoogleUser, refuseGoogle } from './google'
import { createMailedCodes } from './mailbox'
import { checkProof } from './proofs'
import { confirmByCode, continueWithCode, signInPair } from './signInPair'

type Terms = { mainCurrency: string; locale: Locale }

/** Sign-in with Google, and the account's ways to sign in. */
export function googleRoutes(backend: Backend): Route[] {
  const { accounts, anyone, google, mails, settings, signedIn } = backend
  // Shared by `signUp`, which mails a code, and the confirm endpoints, which redeem it. It keeps
  // one order per address, so a second sign-up for the same address replaces the first and voids
  // its code.
  const signUps = createMailedCodes<NewAccount>(mails, 'google')

  const requireEnabled = (): void => {
    // Read at each call, not once when the routes are built, so a change of the setting counts
    // from the next request.
    if (!settings.googleEnabled) refuseGoogle('google_disabled')
  }

  /** Google's word on the address is enough where it runs the mailbox; else a code must prove it. */
  function signUp(user: GoogleUser, terms: Terms): Account {
    const order = { email: user.email, googleSubject: user.subject, ...terms }
    if (googleVouchesForEmail(user.email, user.hostedDomain)) return accounts.create(order)
    // No account exists yet: the order, with its Google subject and terms, waits in `signUps`
    // until the code comes back.
    signUps.send(user.email, order)
    return continueWithCode({ code: GOOGLE_EMAIL_CODE_SENT, email: user.email })
  }

  return [
    anyone('GET', API_PATHS.googleStatus, {
      takes: emptyBodySchema,
      gives: googleStatusResponseSchema,
      does: () => ({ enabled: settings.googleEnabled }),
    }),
    anyone('POST', API_PATHS.googleNonce, {
      takes: emptyBodySchema,
      gives: googleNonceResponseSchema,
      does() {
        requireEnabled()
        return { nonce: google.issueNonce('signin') }
      },
    }),
    signedIn('POST', API_PATHS.googleReauthNonce, {
      takes: emptyBodySchema,
      gives: googleNonceResponseSchema,
      does() {
        requireEnabled()
        return { nonce: google.issueNonce('reauth') }
      },
    }),

    ...signInPair(backend, {
      path: API_PATHS.google,
      webPath: API_PATHS.webGoogle,
      takes: googleSignInSchema,
      webTakes: webGoogleSignInSchema,
      // What remains after the terms are taken out is the ID token and nonce that `userOf`
      // expects.
      identify({ mainCurrency, locale, ...proof }) {
        requireEnabled()
        // This uses up the nonce even if the token is then refused, so another attempt needs a new
        // nonce.
        const user = google.userOf(proof, 'signin', 'google_token_invalid')
        // Must come before the lookup by address below, which would otherwise act on an address
        // that Google has not confirmed.
        if (!user.emailVerified) refuseGoogle('google_email_unverified')
        // The subject is tried before the address, so a linked account is found even if its
        // address differs from the one at Google.
        const known = accounts.withGoogle(user.subject)
        if (known) return known
        // An account with this address but without this Google subject is not signed in on
        // Google's word alone. The ticket remembers the Google user while the link endpoint asks
        // for the password.
        if (accounts.withEmail(user.email)) {
          return refuseGoogle('google_link_required', { linkTicket: google.tickets.issue(user) })
        }
        // Both terms are needed to create an account. With only a currency, for example, the
        // caller gets a signup ticket and sends the terms to the signup endpoint, without a second
        // trip to Google.
        if (mainCurrency && locale) return signUp(user, { mainCurrency, locale })
        const signupTicket = google.tickets.issue(user)
        return refuseGoogle('google_account_not_found', { signupTicket })
      },
    }),
    ...signInPair(backend, {
      path: API_PATHS.googleSignup,
      webPath: API_PATHS.webGoogleSignup,
      takes: googleSignupSchema,
      webTakes: webGoogleSignupSchema,
      identify({ signupTicket, mainCurrency, locale }) {
        requireEnabled()
        const user = google.tickets.userOf(signupTicket)
        // The order matters: `spend` runs before the address check, so a ticket is gone even if
        // the address has been taken since it was issued. `spend` is true just once per ticket, so
        // repeating the request is refused.
        if (!user || !google.tickets.spend(signupTicket) || accounts.withEmail(user.email)) {
          return refuseGoogle('google_signup_ticket_invalid')
        }
        return signUp(user, { mainCurrency, locale })
      },
    }),
    ...confirmByCode(
      backend,
      { path: API_PATHS.googleConfirm, webPath: API_PATHS.webGoogleConfirm },
      signUps,
    ),
    ...signInPair(backend, {
      path: API_PATHS.googleLink,
      webPath: API_PATHS.webGoogleLink,
      takes: googleLinkSchema,
      webTakes: webGoogleLinkSchema,
      identify({ linkTicket, password }) {
        const user = google.tickets.userOf(linkTicket)
        // Looked up again by address, since the account may have changed or gone since the ticket
        // was issued.
        const account = user && accounts.withEmail(user.email)
        if (!account) return refuseGoogle('google_link_ticket_invalid')
        if (account.google) return refuseGoogle('google_already_linked')
        // The ticket outlives a wrong password, so that the person can type it again.
        if (account.password !== password) return refuseSaying(401, 'wrong password')
        google.tickets.spend(linkTicket)
        account.google = linkTo(user.subject)
        return account
      },
    }),

    signedIn('GET', API_PATHS.signInMethods, {
      takes: emptyBodySchema,
      gives: signInMethodsResponseSchema,
      does(_, { account }) {
        requireEnabled()
        return signInMethodsOf(account)
      },
    }),
    signedIn('POST', API_PATHS.googleUnlink, {
      takes: reauthProofSchema,
      gives: signInMethodsResponseSchema,
      does(proof, { account }) {
        requireEnabled()
        // Without a password Google is the only way in, and unlinking it would lock the owner out.
        if (account.password === null) refuseGoogle('google_unlink_last_method')
        // The account has a password at this point, so `checkProof` accepts just that and turns
        // down a Google proof.
        checkProof(google, account, proof)
        account.google = null
        return signInMethodsOf(account)
      },
    }),
    signedIn('POST', API_PATHS.googleConnect, {
      takes: googleConnectSchema,
      gives: signInMethodsResponseSchema,
      does({ password, ...proof }, { account }) {
        requireEnabled()
        if (account.google) refuseGoogle('google_already_linked')
        // Checked before `userOf`, so a mistyped password does not use up the nonce.
        if (account.password !== password) refuse(403, PASSWORD_INVALID)
        const { subject } = google.userOf(proof, 'reauth', 'google_reauth_invalid')
        // One Google subject belongs to at most one account; otherwise `withGoogle` could not tell
        // at sign-in which one is meant.
        if (accounts.withGoogle(subject)) refuseGoogle('google_subject_taken')
        account.google = linkTo(subject)
        return signInMethodsOf(account)
      },
    }),
  ]
}
