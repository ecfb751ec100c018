/** A field of a value of any shape, such as a JSON body; absent when the value is no object. */
export function fieldOf(value: unknown, name: string): unknown {
  return typeof value === 'object' && value !== null ? Reflect.get(value, name) : undefined
}

/** The body's code when the table knows it with this very status, else null. */
export function codeWithStatus<Code extends string>(
  statuses: Readonly<Record<Code, number>>,
  status: number,
  body: unknown,
): Code | null {
  const code = fieldOf(body, 'code')
  return isKeyOf(statuses, code) && statuses[code] === status ? code : null
}

function isKeyOf<Key extends string>(
  table: Readonly<Record<Key, unknown>>,
  value: unknown,
): value is Key {
  return typeof value === 'string' && Object.hasOwn(table, value)
}
