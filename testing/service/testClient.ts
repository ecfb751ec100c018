import type { Service } from './server'

type Request = {
  method?: string
  body?: object
  /** An access token. */
  token?: string
  headers?: Record<string, string>
}

export type Answer = { status: number; headers: Headers; body: unknown }

/** Calls the service with plain HTTP: POST with a body, else GET, unless told otherwise. */
export async function call(service: Service, path: string, request: Request = {}): Promise<Answer> {
  const { body, token, method = body ? 'POST' : 'GET' } = request
  const response = await fetch(service.url + path, {
    method,
    headers: { ...request.headers, ...(token && { Authorization: `Bearer ${token}` }) },
    ...(body && { body: JSON.stringify(body) }),
  })
  const text = await response.text()
  return {
    status: response.status,
    headers: response.headers,
    body: text === '' ? null : JSON.parse(text),
  }
}
