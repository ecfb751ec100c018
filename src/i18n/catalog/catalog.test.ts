import { describe, expect, it } from 'vitest'
import { WEB_APP_HOST } from '@/platform/buildSettings'
import { en } from './en'
import { ru } from './ru'

type Leaf = string | readonly string[]
type Tree = { readonly [name: string]: Leaf | Tree }

const isList = (value: Leaf | Tree): value is readonly string[] => Array.isArray(value)

function leaves(tree: Tree, path = ''): [key: string, leaf: Leaf][] {
  return Object.entries(tree).flatMap(([name, value]): [string, Leaf][] =>
    typeof value === 'string' || isList(value)
      ? [[path + name, value]]
      : leaves(value, `${path}${name}.`),
  )
}

const english = new Map(leaves(en))
const russian = new Map(leaves(ru))

/** The English key whose text says the same: English has no "few" and "many" forms. */
const englishKeyOf = (key: string) => key.replace(/_(few|many)$/, '_other')

const placeholders = (leaf: Leaf | undefined) =>
  [...new Set(String(leaf).match(/\{\{\w+\}\}|\$t\([^)]*\)/g))].sort()

describe('the message catalogs', () => {
  it('hold the same keys, and Russian its two further plural forms', () => {
    const further = [...english.keys()]
      .filter((key) => key.endsWith('_one'))
      .flatMap((key) => [key.replace(/one$/, 'few'), key.replace(/one$/, 'many')])
    expect([...russian.keys()].sort()).toEqual([...english.keys(), ...further].sort())
  })

  it('ask for the same placeholders in both languages', () => {
    for (const [key, text] of russian) {
      if (typeof text !== 'string') continue
      expect(placeholders(text), key).toEqual(placeholders(english.get(englishKeyOf(key))))
    }
  })

  it('leave no text empty and embed only texts that exist', () => {
    for (const [key, leaf] of [...english, ...russian]) {
      for (const text of [leaf].flat()) {
        expect(text.trim(), key).not.toBe('')
        for (const [, embedded = ''] of text.matchAll(/\$t\(([^)]*)\)/g)) {
          expect(english.has(embedded), `${key} embeds ${embedded}`).toBe(true)
        }
      }
    }
  })

  it.each([
    ['fx.notice.main', 'Rate to {{to}}: was {{before}} -> will be {{after}}'],
    ['form.transferRate', 'Rate {{from}} → {{to}}'],
    ['auth.pendingLogin', 'Signing in…'],
    ['sync.refresh.running', 'Syncing...'],
    ['space.revokeTitle', 'Remove {{name}} from the shared budget?'],
    ['mcp.consent.webOnly', expect.stringMatching(new RegExp(` will open on ${WEB_APP_HOST}\\.$`))],
    ['mcp.keys.projectHint', expect.stringMatching(/"Bearer \$\{KAVRO_MCP_TOKEN\}"/)],
  ])('keeps the typography of %s', (key, text) => {
    expect(english.get(key)).toEqual(text)
  })

  it('gives the invite message five lines in both languages', () => {
    for (const { space } of [en, ru]) {
      expect(space.shareMessage.split('\n')).toHaveLength(5)
      expect(space.shareMessage.split('\n')[1]).toBe('')
    }
  })
})
