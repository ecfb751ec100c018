import { expect, it, vi } from 'vitest'
import { createStore } from './store'

it('tells listeners of real changes only, whatever the others do', () => {
  const report = vi.spyOn(console, 'error').mockImplementation(() => {})
  const store = createStore(1)
  const last = vi.fn()
  const leaving = vi.fn(() => leave())
  const leave = store.subscribe(leaving)
  store.subscribe(() => {
    throw new Error('a broken screen')
  })
  store.subscribe(last)

  store.set(1)
  expect(last).not.toHaveBeenCalled()
  store.set(2)
  store.set(3)
  expect(last).toHaveBeenCalledTimes(2)
  expect(leaving).toHaveBeenCalledTimes(1)
  expect(report).toHaveBeenCalledTimes(2)
  report.mockRestore()
})
