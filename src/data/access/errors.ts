import type { PlainMessageKey } from '@/i18n'

/** A row is missing, deleted, in another scope, or not the owner's to see. */
export class NotFoundError extends Error {
  override readonly name = 'NotFoundError'

  constructor(
    readonly table: string,
    readonly id: string,
  ) {
    super(`${table} ${id} not found or not owned by current user`)
  }
}

/** The scope's main currency is a text that this version doesn't know. */
export class UnknownCurrencyError extends Error {
  override readonly name = 'UnknownCurrencyError'

  constructor(readonly code: string) {
    super(`main currency ${code} is not in the supported list`)
  }
}

/** A template was changed or deleted after a pass had read it: the next pass sees to it. */
export class TemplateChangedError extends Error {
  override readonly name = 'TemplateChangedError'

  constructor(readonly templateId: string) {
    super(`recurring template ${templateId} has changed since it was read`)
  }
}

/** An account that has history keeps its currency. */
export class AccountCurrencyLockedError extends Error {
  override readonly name = 'AccountCurrencyLockedError'

  constructor(readonly accountId: string) {
    super(`account ${accountId} has history, its currency cannot change`)
  }
}

/** The input is well formed, but breaks a rule that only the stored rows can tell. */
export class ValidationError extends Error {
  override readonly name: string = 'ValidationError'
}

/** The scope's main currency has changed since the caller chose its rate. */
export class MainCurrencyChangedError extends ValidationError {
  override readonly name = 'MainCurrencyChangedError'

  constructor(
    readonly pricedIn: string,
    readonly currentMain: string,
  ) {
    super(`priced in ${pricedIn}, while the main currency is ${currentMain}`)
  }
}

/** The occurrence that the user confirms has been recorded meanwhile, by another device perhaps. */
export class AlreadyRecordedError extends Error {
  override readonly name = 'AlreadyRecordedError'
}

/** What a form says when it could not be saved. */
export function saveErrorKey(failure: unknown): PlainMessageKey {
  if (failure instanceof AlreadyRecordedError) return 'recurring.alreadyRecorded'
  return failure instanceof MainCurrencyChangedError ? 'form.epochChanged' : 'form.saveFailed'
}
