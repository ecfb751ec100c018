import { createElement, useEffect } from 'react'
import { createRoot } from 'react-dom/client'
import { summaryRange } from '@/core'
import { createTransaction, transactionsQuery } from '@/data/access/transactions'
import { useBudget } from '@/data/budget/useBudget'
import { ensureDatabaseReady, powerSync } from '@/data/database'
import { publishBootOutcome } from '@/data/owner/bootOutcome'
import { ensureOwner } from '@/data/owner/owner'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { useHomeFrame } from '@/features/home/useHomeFrame'
import { useActivity } from '@/features/transactions/list/useActivity'
import { appNow, localDayOf } from '@/i18n'
import { watchBlocks } from './blocks'

// What the tabs read of a device with years of expenses, without what they draw.

/** Each tab with what it shows of the newest expense. */
const shown = { home: '', activity: '', budget: 0 }
let onShown = () => {}

function Home() {
  const load = useHomeFrame(PERSONAL_SCOPE)
  const newest = load.status === 'ready' ? load.value.dashboard.recent[0]?.transactions[0]?.id : ''
  return useShown({ home: newest })
}

const month = summaryRange('month', localDayOf(appNow()), 0, 'monday')

function Activity() {
  const { load } = useActivity(PERSONAL_SCOPE, month)
  const period = load.status === 'ready' ? load.value.period : load
  return useShown({ activity: period.status === 'ready' ? period.value[0]?.id : '' })
}

function Budget() {
  const load = useBudget(PERSONAL_SCOPE)
  return useShown({ budget: load.status === 'ready' ? load.value.spent : 0 })
}

function useShown(part: Partial<typeof shown>): null {
  useEffect(() => {
    Object.assign(shown, part)
    onShown()
  })
  return null
}

/** Resolves once all tabs show what they should. */
const allShow = (isShown: () => boolean) =>
  new Promise<void>((resolve) => {
    onShown = () => isShown() && resolve()
    onShown()
  })

async function openTabs(): Promise<void> {
  await ensureDatabaseReady()
  await ensureOwner()
  publishBootOutcome('local')
  createRoot(document.body).render(
    [Home, Activity, Budget].map((tab) => createElement(tab, { key: tab.name })),
  )
  await allShow(() => shown.home !== '' && shown.activity !== '' && shown.budget > 0)
}

let longestBlock = 0

/** Saves another expense like the last one, and waits until all tabs show it. */
async function addExpense(): Promise<void> {
  const [last] = await transactionsQuery.recent(1).execute()
  if (!last) throw new Error('there is no expense to copy')
  const { amount, currency, fxRate, accountId, categoryId } = last
  const spent = shown.budget + amount
  const endWatch = watchBlocks()
  const { id } = await createTransaction({
    type: 'expense',
    amount,
    currency,
    fxRate,
    accountId,
    categoryId,
    date: appNow(),
  })
  await allShow(() => shown.home === id && shown.activity === id && shown.budget === spent)
  longestBlock = endWatch()
}

const readPlain = () => powerSync.getAll('SELECT * FROM transactions').then(() => {})

Object.assign(globalThis, { openTabs, addExpense, readPlain, longestBlockMs: () => longestBlock })
