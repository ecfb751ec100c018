import { readdirSync } from 'node:fs'
import { expect, test } from 'vitest'
import { SCREEN_PATHS, SCREENS, screenOf } from './screens'

test('the table has every route, and no other', () => {
  const files = readdirSync('src/routes', { recursive: true, encoding: 'utf8' })
  const routes = files
    .filter((file) => file.endsWith('.ts') && !/(^|\/)[_+]/.test(file))
    .map((file) => `/${file}`.replace(/\/\([^)]+\)/, '').replace(/\[(\w+)\]/, ':$1'))
    .map((path) => path.replace(/(\/index)?\.ts$/, '') || '/')
  expect([...SCREEN_PATHS].sort()).toEqual(routes.sort())
})

test('closing leads to a screen that exists', () => {
  const targets = Object.values(SCREENS).map(({ closesTo = '/' }) => closesTo)
  expect(targets.filter((path) => screenOf(path) === null)).toEqual([])
})

test.each([
  ['/space/contribution/7?author=1', '/space/contribution/:id'],
  ['/category/new', '/category/new'],
  ['/category/', '/category'],
  ['/reports', null],
])('%s is %s', (path, screen) => {
  expect(screenOf(path)).toBe(screen)
})
