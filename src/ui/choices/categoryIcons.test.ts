import Banknote from 'lucide-react-native/icons/banknote'
import Ellipsis from 'lucide-react-native/icons/ellipsis'
import House from 'lucide-react-native/icons/house'
import Tag from 'lucide-react-native/icons/tag'
import { expect, test, vi } from 'vitest'
import { en } from '@/i18n/catalog'
import {
  CATEGORY_ICON_GROUPS,
  CATEGORY_ICON_NAMES,
  categoryGlyphFor,
  isCategoryIconName,
} from './categoryIcons'

// Drawing needs a screen; which glyph it is does not.
vi.mock('react-native-svg', () => ({}))

test('every icon and group has its text', () => {
  expect(CATEGORY_ICON_GROUPS.map(({ names }) => names.length)).toEqual([7, 7, 5, 6, 8, 15])
  expect([...CATEGORY_ICON_NAMES]).toEqual(Object.keys(en.categoryIcons.names))
  expect(CATEGORY_ICON_GROUPS.map(({ id }) => id)).toEqual(Object.keys(en.categoryIcons.groups))
})

test.each([
  ['home', 'expense', House],
  ['more-horizontal', 'income', Ellipsis],
  ['no-such-icon', 'income', Banknote],
  [null, 'expense', Tag],
  ['', undefined, Tag],
] as const)('a stored icon %j of type %s draws its glyph', (name, type, glyph) => {
  expect(categoryGlyphFor(name, type)).toBe(glyph)
})

test.each(['Coffee', 'toString', '', null])('%j is no icon name', (name) => {
  expect(isCategoryIconName(name)).toBe(false)
})
