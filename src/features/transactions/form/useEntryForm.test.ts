import { createElement } from 'react'
import { act, create } from 'react-test-renderer'
import { expect, onTestFinished, test, vi } from 'vitest'
import { openTestData } from '../../../../testing/data/fixture'
import type { EntryData } from './reading'
import { type EntryForm, useEntryForm } from './useEntryForm'

const DATA: EntryData = { accounts: [], categories: [], mainCurrency: 'EUR', locale: 'en' }

function Form({ show }: { show: (form: EntryForm) => void }) {
  show(useEntryForm({ kind: 'new' }, DATA, { picksAccount: true, fixedType: null }))
  return null
}

test('left open overnight a form takes the new day, unless something is entered', async () => {
  const database = await openTestData({ owner: null })
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  vi.useFakeTimers({ now: new Date(2026, 11, 31, 23, 30) })
  onTestFinished(async () => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
    await database.close()
  })
  const show = vi.fn<(form: EntryForm) => void>()
  const form = () => show.mock.lastCall?.[0]
  const oneDay = () => act(async () => vi.advanceTimersByTime(24 * 3_600_000) && undefined)
  await act(async () => {
    create(createElement(Form, { show }))
  })
  expect(form()?.day).toBe('2026-12-31')
  await oneDay()
  expect(form()).toMatchObject({ day: '2027-01-01', changed: false })

  await act(async () => form()?.typeAmount('5'))
  await oneDay()
  expect(form()).toMatchObject({ day: '2027-01-01', changed: true })
})
