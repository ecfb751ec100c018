import { type ReactNode, useState } from 'react'

/** Gives a controlled component the value it needs to be tried out. */
export function Held<T>({
  start,
  children,
}: {
  start: T
  children: (value: T, set: (value: T) => void) => ReactNode
}) {
  const [value, setValue] = useState(start)
  return children(value, setValue)
}
