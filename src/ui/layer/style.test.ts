import { expect, test } from 'vitest'
import { config } from '../theme/kitConfig'
import { fontFace } from './fontFace.ts'
import { resolveStyle } from './style'

const light = { ...config.themes.light, name: 'light' } as const
const dark = { ...config.themes.dark, name: 'dark' } as const

test('the property decides which set a name is looked up in', () => {
  expect(resolveStyle({ height: '$chip', borderRadius: '$chip', p: '$lg' }, light)).toEqual({
    height: 40,
    borderRadius: 12,
    padding: 16,
  })
})

test('a colour follows the theme, also when the same properties were resolved before', () => {
  expect(resolveStyle({ bg: '$brand' }, light).backgroundColor).toBe('#05443d')
  expect(resolveStyle({ bg: '$brand' }, dark).backgroundColor).toBe('#7fd8a8')
})

test('a literal colour is refused', () => {
  // @ts-expect-error Types refuse it too.
  expect(() => resolveStyle({ bg: '#ff0000' }, light)).toThrow('bg knows no')
})

test('a later property replaces an earlier one', () => {
  expect(resolveStyle({ ...{ p: '$lg' }, ...{ p: 0 } }, light)).toEqual({ padding: 0 })
})

test('the phone draws 700 with the semi-bold face and never asks for a false bold', () => {
  expect(fontFace(config.fonts.mono, '700')).toEqual({
    fontFamily: 'SpaceGroteskTabular_600SemiBold',
  })
})

test('numeric steps round their line height up at the half', () => {
  expect(config.textSizes['11']).toMatchObject({ size: 55, lineHeight: 72 })
  expect(config.textSizes['4']).toMatchObject({ size: 14, lineHeight: 18 })
})
