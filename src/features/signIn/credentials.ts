import { emailSchema, loginSchema } from '@/core'
import type { PlainMessageKey, Translate } from '@/i18n'

export type SignInMode = 'login' | 'register'

/** What is typed into the form. */
export type Credentials = { email: string; password: string }

export const NO_CREDENTIALS: Credentials = { email: '', password: '' }

export function emailFault(email: string): PlainMessageKey | undefined {
  if (email.trim() === '') return 'auth.errors.emailRequired'
  return emailSchema.safeParse(email).success ? undefined : 'auth.errors.validation'
}

function passwordFault(password: string): PlainMessageKey | undefined {
  if (password === '') return 'auth.errors.passwordRequired'
  return password.length < 8 ? 'auth.errors.passwordShort' : undefined
}

/** What is wrong with each field, before the service is asked. */
export function credentialFaults(typed: Credentials): {
  email?: PlainMessageKey | undefined
  password?: PlainMessageKey | undefined
} {
  const email = emailFault(typed.email)
  const password = passwordFault(typed.password)
  if (email || password || loginSchema.safeParse(typed).success) return { email, password }
  return { email: 'auth.errors.validation' }
}

/** What the form's button says while it works, and while nobody can register from here. */
export function submitLabel(mode: SignInMode, busy: boolean, waitSec: number, t: Translate) {
  if (mode === 'login') return t(busy ? 'auth.pendingLogin' : 'auth.loginAction')
  if (busy) return t('auth.pendingRegister')
  if (waitSec > 60) return t('auth.registerInMinutes', { minutes: Math.ceil(waitSec / 60) })
  return waitSec > 0 ? t('auth.registerIn', { seconds: waitSec }) : t('auth.registerAction')
}
