import {
  API_PATHS,
  EMAIL_CODE_EXPIRED,
  EMAIL_CODE_INVALID,
  EMAIL_VERIFICATION_ERROR_STATUS,
  emailVerificationConfirmResponseSchema,
  emailVerificationConfirmSchema,
  emailVerificationSendResponseSchema,
  emptyBodySchema,
  personalEpochResponseSchema,
  reauthProofSchema,
} from '@/core'
import type { Backend } from './backend'
import { DONE, type Route, refuse } from './endpoints'
import { eraseAccount, erasePersonalData } from './erasure'
import { createMailedCodes } from './mailbox'
import { checkProof } from './proofs'

/** The account itself: erasure and the verification of its address. */
export function accountRoutes({ google, mails, rows, signedIn }: Backend): Route[] {
  const verifications = createMailedCodes<null>(mails, 'verification')

  return [
    signedIn('DELETE', API_PATHS.account, {
      takes: reauthProofSchema,
      gives: DONE,
      does(proof, { account }) {
        checkProof(google, account, proof)
        eraseAccount(rows, account)
      },
    }),
    signedIn('DELETE', API_PATHS.accountPersonalData, {
      takes: reauthProofSchema,
      gives: DONE,
      does(proof, { account }) {
        checkProof(google, account, proof)
        erasePersonalData(rows, account)
      },
    }),
    signedIn('GET', API_PATHS.accountPersonalEpoch, {
      takes: emptyBodySchema,
      gives: personalEpochResponseSchema,
      does: (_, { account }) => ({ personal_epoch: account.personalEpoch }),
    }),

    signedIn('POST', API_PATHS.emailVerificationSend, {
      takes: emptyBodySchema,
      gives: emailVerificationSendResponseSchema,
      does(_, { account }) {
        if (account.emailVerified) return { status: 'already_verified' as const }
        verifications.send(account.email, null)
        return { status: 'sent' as const }
      },
    }),
    signedIn('POST', API_PATHS.emailVerificationConfirm, {
      takes: emailVerificationConfirmSchema,
      gives: emailVerificationConfirmResponseSchema,
      does({ code }, { account }) {
        const confirmed = verifications.redeem(account.email, code)
        if ('triesLeft' in confirmed) {
          const { triesLeft } = confirmed
          const refusal = triesLeft > 0 ? EMAIL_CODE_INVALID : EMAIL_CODE_EXPIRED
          const details = triesLeft > 0 ? { attemptsLeft: triesLeft } : {}
          return refuse(EMAIL_VERIFICATION_ERROR_STATUS[refusal], refusal, details)
        }
        account.emailVerified = true
        return { status: 'verified' as const }
      },
    }),
  ]
}
