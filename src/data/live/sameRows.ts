/** Whether two values say the same, down to the last field. */
function valuesEqual(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true
  if (typeof a !== 'object' || typeof b !== 'object' || a === null || b === null) return false
  if (a instanceof Date || b instanceof Date) {
    return a instanceof Date && b instanceof Date && a.getTime() === b.getTime()
  }
  if (Array.isArray(a) !== Array.isArray(b)) return false
  const fields = Object.keys(a)
  return (
    fields.length === Object.keys(b).length &&
    fields.every(
      (field) =>
        Object.hasOwn(b, field) && valuesEqual(Reflect.get(a, field), Reflect.get(b, field)),
    )
  )
}

/**
 * The new rows, in which every row that has not changed is the very object it was before, as is the
 * whole list if nothing has: whoever compares by identity then has nothing to redraw.
 */
export function keepIdentity<Row>(before: readonly Row[], after: readonly Row[]): readonly Row[] {
  const known = new Map(before.map((row, index) => [identity(row, index), row]))
  const rows = after.map((row, index) => {
    const old = known.get(identity(row, index))
    return old !== undefined && valuesEqual(old, row) ? old : row
  })
  const same = rows.length === before.length && rows.every((row, index) => row === before[index])
  return same ? before : rows
}

function identity(row: unknown, index: number): unknown {
  const id: unknown = typeof row === 'object' && row !== null ? Reflect.get(row, 'id') : undefined
  return id ?? index
}
