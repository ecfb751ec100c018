import { afterEach, expect, it } from 'vitest'
import { bindDocumentLang, i18n } from './i18n'

afterEach(() => i18n.changeLanguage('en'))

it('shows inserted values exactly as they are', () => {
  const name = '$t(nav.more) {{code}} $& <b>'
  expect(i18n.t('accounts.archiveTitle', { name })).toBe(`Archive “${name}”?`)
})

it('fills nested texts and keeps what only looks like a placeholder', () => {
  const values = { opener: 'Hi', code: 'ABCD-EFGH', expires: 'tomorrow', link: 'https://x' }
  expect(i18n.t('space.shareMessage', values)).toContain('More → Shared budget → I have a code')
  // biome-ignore lint/suspicious/noTemplateCurlyInString: the reader copies this text as it stands
  expect(i18n.t('mcp.keys.projectHint')).toContain('${KAVRO_MCP_TOKEN}')
  expect(i18n.list('space.shareOpeners')).toHaveLength(14)
})

it('lets the compiler refuse wrong keys and missing placeholders', () => {
  // @ts-expect-error a misspelt key
  i18n.t('common.appNam')
  // @ts-expect-error a missing placeholder
  i18n.t('form.dateInvalid', { text: '1' })
  // @ts-expect-error a plural text without its count
  i18n.t('tx.found')
  expect(i18n.t('form.dateInvalid', { text: '1', pattern: 'DD' })).toContain('"1"')
})

it('chooses the Russian plural by the last digits', async () => {
  await i18n.changeLanguage('ru')
  const counts = [0, 1, 2, 5, 11, 21, 22, 1.5]
  expect(counts.map((count) => i18n.t('account', { count }))).toEqual([
    '0 счетов',
    '1 счёт',
    '2 счёта',
    '5 счетов',
    '11 счетов',
    '21 счёт',
    '22 счёта',
    '1.5 счёта',
  ])
})

it('keeps the language of the page in step', async () => {
  const page = { documentElement: { lang: '' } }
  bindDocumentLang(i18n, page)
  expect(page.documentElement.lang).toBe('en')
  await i18n.changeLanguage('ru')
  expect(page.documentElement.lang).toBe('ru')
})
