import type { ReactNode } from 'react'

export function Form({ children, onSubmit }: { children: ReactNode; onSubmit: () => unknown }) {
  return (
    <form
      style={{ display: 'contents' }}
      // The fields say themselves what is wrong with them.
      noValidate
      onSubmit={(event) => {
        event.preventDefault()
        onSubmit()
      }}
    >
      {children}
    </form>
  )
}
