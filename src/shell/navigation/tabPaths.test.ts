import { expect, test } from 'vitest'
import type { TabName } from '@/platform/screens'
import { isTabPath, tabOfPath, wideRoute } from './tabPaths'

test('only the five exact paths are tabs', () => {
  expect(['/', '/transactions', '/quick', '/budget', '/more'].map(tabOfPath)).toEqual([
    'index',
    'transactions',
    'quick',
    'budget',
    'more',
  ])
  expect(['/index', '/transaction/new', '/more/x', ''].some(isTabPath)).toBe(false)
})

test.for<[path: string, lastTab: TabName | null, tab: TabName | null, width: 'form' | 'content']>([
  ['/transactions', null, null, 'form'],
  ['/transaction/new', 'index', 'index', 'form'],
  ['/transaction/new', 'budget', 'transactions', 'form'],
  ['/report', 'budget', 'budget', 'content'],
  ['/report-settings', 'budget', 'more', 'form'],
  ['/reports', null, null, 'form'],
  ['/category', null, 'more', 'content'],
  ['/category/new', null, 'more', 'form'],
  ['/space/contribution/7', 'more', 'more', 'form'],
  ['/space/contribution/7', null, 'index', 'form'],
  ['/space/new', 'index', 'more', 'form'],
])('%s, coming from %s, stands beside %s in the %s column', ([path, lastTab, tab, width]) => {
  expect(wideRoute(path, lastTab)).toEqual({ tab, width })
})
