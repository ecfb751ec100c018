/** A field of a JSON body of any shape; absent when the body is no object. */
export function bodyField(body: unknown, name: string): unknown {
  return typeof body === 'object' && body !== null ? Reflect.get(body, name) : undefined
}

/** The body's code when the table knows it with this very status, else null. */
export function codeWithStatus<Code extends string>(
  statuses: Readonly<Record<Code, number>>,
  status: number,
  body: unknown,
): Code | null {
  const code = bodyField(body, 'code')
  return isKeyOf(statuses, code) && statuses[code] === status ? code : null
}

function isKeyOf<Key extends string>(
  table: Readonly<Record<Key, unknown>>,
  value: unknown,
): value is Key {
  return typeof value === 'string' && Object.hasOwn(table, value)
}
