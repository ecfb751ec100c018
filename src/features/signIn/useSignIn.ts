import { useEffect, useEffectEvent, useState } from 'react'
import { loginSchema } from '@/core'
import { appNow, useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import {
  confirmRegistration,
  type GoogleCredential,
  googleConfirm,
  googleLink,
  googleSignIn,
  googleSignup,
  login,
  register,
  resendRegistrationCode,
  type SignInResult,
  type SignInStep,
} from '@/services'
import { backToLogin, closeAuth, switchToRegister } from '@/shell/navigation/auth'
import { pathAfterSignIn } from '@/shell/pathAfterSignIn'
import { reloadAfterSignIn, settleSignIn, signingIn } from '@/sync'
import { useWhenInFront } from '@/ui/page/useWhenInFront'
import { registrationRetryAfter } from '../identity/errorTexts'
import { RESEND_COOLDOWN_SEC } from '../identity/resend'
import { useCountdown } from '../identity/useCountdown'
import { forgetCodeStep, keepCodeStep, keptCodeStep } from './awaitedCode'
import { type Credentials, credentialFaults, NO_CREDENTIALS, type SignInMode } from './credentials'
import { askAboutData } from './dataQuestion'
import {
  codeStep,
  type Failure,
  FORM,
  failureText,
  isRefusal,
  linkStep,
  type Step,
  signupStep,
  ticketExpired,
} from './steps'
import {
  forgetUnknownGoogle,
  noteUnknownGoogle,
  type SignupTicket,
  signupTicket,
  unknownGoogle,
} from './unknownGoogle'

/** What happens between the first field and the signed-in user, on either form. */
export function useSignIn(mode: SignInMode, mainCurrency: () => Promise<string>) {
  const { t, locale } = useTranslation()
  const whenInFront = useWhenInFront()
  const isNew = mode === 'register'

  const busy = useStore(signingIn)
  const [credentials, setCredentials] = useState(NO_CREDENTIALS)
  const [checked, setChecked] = useState(false)
  const [failure, setFailure] = useState<Failure | null>(null)
  /** While it runs, nobody can register from here. */
  const [wait, startWait] = useCountdown()

  const [arrival] = useState(() => (isNew ? unknownGoogle() : null))
  const [step, setStep] = useState<Step>(() =>
    arrival?.ticket ? signupStep(arrival.ticket) : (keptCodeStep(mode) ?? FORM),
  )
  useEffect(forgetUnknownGoogle, [])
  useEffect(() => keepCodeStep(mode, step), [mode, step])
  useEffect(() => forgetCodeStep, [])

  const terms = async () => ({ mainCurrency: await mainCurrency(), locale })

  async function run(action: () => Promise<void>): Promise<void> {
    if (signingIn.get()) return
    signingIn.set(true)
    setFailure(null)
    try {
      await action()
    } catch (error) {
      fail(error)
    }
    signingIn.set(false)
  }

  function fail(error: unknown): void {
    setFailure({ at: step.kind, error })
    const limit = registrationRetryAfter(error)
    if (limit !== null) startWait(limit)
    // Any other answer has used the ticket up.
    if (step.kind === 'signup' && !isRefusal(error, 'network', 'rate_limited')) setStep(FORM)
  }

  async function follow(answer: SignInStep): Promise<void> {
    switch (answer.kind) {
      case 'signed-in':
        return finish(answer.result)
      case 'email-code':
        return setStep(codeStep(answer.email, 'google'))
      case 'link-required':
        return setStep(linkStep(answer.linkTicket))
      case 'signup-required':
        return offerSignup(signupTicket(answer.signupTicket))
    }
  }

  function offerSignup(ticket: SignupTicket | null): void {
    if (isNew && ticket) {
      setStep(signupStep(ticket))
    } else {
      whenInFront(() => {
        noteUnknownGoogle(ticket)
        switchToRegister()
      })
    }
  }

  async function finish(result: SignInResult): Promise<void> {
    forgetCodeStep()
    const outcome = await settleSignIn(result, (question) => askAboutData(question, t))
    if (outcome === 'reload') {
      reloadAfterSignIn(pathAfterSignIn())
      // Stays busy until the fresh page is there.
      return new Promise(() => {})
    }

    if (outcome === 'signed-in') return whenInFront(closeAuth)
    setCredentials(NO_CREDENTIALS)
    setChecked(false)
    setStep(FORM)
    if (isNew) whenInFront(backToLogin)
  }

  // A code may be given up while it is checked.
  const isGivenUp = failure?.at === 'code' && step.kind !== 'code'

  const expiresAt = 'expiresAt' in step ? step.expiresAt : null
  const expire = useEffectEvent(() => {
    if (step.kind === 'link' || step.kind === 'signup') fail(ticketExpired(step.kind))
  })
  useEffect(() => {
    if (expiresAt === null || busy) return
    const timer = setTimeout(expire, Math.max(0, expiresAt - appNow().getTime()))
    return () => clearTimeout(timer)
  }, [expiresAt, busy])

  return {
    step,
    busy,
    wait,
    error: failure && !isGivenUp ? failureText(failure, t) : null,
    credentials,
    faults: checked ? credentialFaults(credentials) : {},
    passwordRefused: !isNew && isRefusal(failure?.error, 'invalid_credentials'),
    /** Google knows the user, Kavro doesn't, and nothing can be done about it but to register. */
    isUnknownGoogle: arrival !== null && !arrival.ticket,

    /** A password manager fills both fields at once. */
    type: (typed: Partial<Credentials>) => setCredentials((before) => ({ ...before, ...typed })),

    async submit(): Promise<void> {
      setChecked(true)
      const typed = loginSchema.safeParse(credentials)
      if (!typed.success || (isNew && wait > 0)) return
      await run(async () => {
        if (!isNew) return finish(await login(typed.data))
        const answer = await register({ ...typed.data, ...(await terms()) })
        if (answer.kind !== 'code-sent') return follow(answer)
        startWait(RESEND_COOLDOWN_SEC)
        setStep(codeStep(typed.data.email, 'form'))
      })
    },

    withGoogle: (credential: GoogleCredential) =>
      run(async () => {
        try {
          await follow(await googleSignIn({ ...credential, ...(isNew && (await terms())) }))
        } catch (error) {
          if (isNew || !isRefusal(error, 'google_account_not_found')) throw error
          offerSignup(null)
        }
      }),

    signUpWithGoogle: () =>
      run(async () => {
        if (step.kind !== 'signup') return
        const answer = await googleSignup(step.ticket, await terms())
        setStep(FORM)
        await follow(answer)
      }),

    linkGoogle: (password: string) =>
      run(async () => {
        if (step.kind === 'link') await finish(await googleLink(step.ticket, password))
      }),

    confirmCode: (code: string) =>
      run(async () => {
        if (step.kind !== 'code') return
        const { email, via } = step
        const confirmed =
          via === 'google'
            ? googleConfirm(email, code)
            : confirmNewAccount({ email, password: credentials.password }, code)
        await finish(await confirmed)
      }),

    async resendCode(): Promise<number> {
      if (step.kind !== 'code') return 0
      setFailure(null)
      try {
        await resendRegistrationCode(step.email)
        setStep((now) => (now === step ? codeStep(step.email, step.via) : now))
        return 0
      } catch (error) {
        setFailure({ at: 'code', error })
        return registrationRetryAfter(error) ?? 0
      }
    },

    backToForm(): void {
      setFailure(null)
      setStep(FORM)
    },
  }
}

/**
 * Opens the account that was just ordered. Its code works once: when the answer got lost, or the
 * device repeated the call by itself, the account is there already, and its password opens it.
 */
async function confirmNewAccount(typed: Credentials, code: string): Promise<SignInResult> {
  try {
    return await confirmRegistration(typed.email, code)
  } catch (error) {
    // The password is gone once the page was loaded anew.
    const mayBeOpen = isRefusal(error, 'network', 'server', 'registration_code_invalid')
    if (!mayBeOpen || typed.password === '') throw error
    return login(typed).catch(() => Promise.reject(error))
  }
}
