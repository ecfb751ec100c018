import type { IncomingHttpHeaders, OutgoingHttpHeaders, ServerResponse } from 'node:http'
import { z } from 'zod'

/** One request. */
export type Call = {
  readonly method: string
  readonly path: string
  /** The ids in the path, in order. */
  readonly ids: readonly string[]
  readonly headers: IncomingHttpHeaders
  /** Headers to answer with besides the usual ones. */
  readonly replyHeaders: OutgoingHttpHeaders
}

export type Reply = {
  status: number
  body?: unknown
  /** Writes the answer itself, for as long as it likes. */
  stream?(response: ServerResponse): void
}

export type Route = {
  method: string
  path: RegExp
  answer(call: Call, input: unknown): Reply
}

/** Ends a call with another answer than the agreed one: a refusal, or a further sign-in step. */
export class OtherAnswer extends Error {
  constructor(
    readonly status: number,
    readonly body: { code?: string; message?: string | string[] },
  ) {
    super(`${status} ${body.code ?? ''}`)
  }
}

/** Refuses with a code of the contract and the fields that belong to it. */
export function refuse(status: number, code: string, details: object = {}): never {
  throw new OtherAnswer(status, { code, message: code, ...details })
}

/** Refuses without a code: the client goes by the status, or by the exact message. */
export function refuseSaying(status: number, message: string | string[]): never {
  throw new OtherAnswer(status, { message })
}

/** The answer of an endpoint that has nothing to say. */
export const DONE = z.void()

/** Stands for an id in an endpoint's path. */
export const ID = ':id'

/**
 * Describes endpoints for one kind of caller; `admit` refuses everybody else. What a request carries
 * (a GET its query, others their JSON body) must fit `takes`, and the answer `gives`.
 */
export function endpointsFor<Caller>(admit: (call: Call) => Caller) {
  return <Taken extends z.ZodType, Given extends z.ZodType>(
    method: string,
    path: string,
    contract: {
      takes: Taken
      gives: Given
      does(input: z.output<Taken>, caller: Caller, call: Call): z.input<Given>
    },
  ): Route => ({
    method,
    path: pathPattern(path),
    answer(call, input) {
      const caller = admit(call)
      const taken = contract.takes.safeParse(input)
      if (!taken.success) return refuseSaying(400, issueTexts(taken.error))
      const body = contract.gives.parse(contract.does(taken.data, caller, call))
      return body === undefined ? { status: 204 } : { status: 200, body }
    },
  })
}

export type Endpoints<Caller> = ReturnType<typeof endpointsFor<Caller>>

export function pathPattern(path: string): RegExp {
  const escaped = path.replaceAll('.', '\\.')
  return new RegExp(`^${escaped.replaceAll(ID, '([0-9a-fA-F-]{36})')}$`)
}

const issueTexts = (error: z.ZodError): string[] =>
  error.issues.map(({ path, message }) => `${path.join('.') || 'body'}: ${message}`)
