import '@/platform/pluralRules'
import i18next from 'i18next'
import { defaultLocale } from '@/core'
import { preferredLocales } from '@/platform/deviceLocales'
import { en, type ListKey, type MessageKey, type MessageValues, ru } from './catalog'

/** Gives the text of a key; the compiler knows every key and its placeholders. */
export type Translate = <Key extends MessageKey>(key: Key, ...values: MessageValues<Key>) => string

/** The language in use, and the way to change it. */
export type Localizer = {
  readonly language: string
  /** Resolves once every listener has heard the new language. */
  changeLanguage(language: string): Promise<unknown>
}

i18next.init({
  resources: { en: { translation: en }, ru: { translation: ru } },
  lng: defaultLocale(preferredLocales()[0]?.languageTag),
  fallbackLng: 'en',
  initAsync: false,
  returnNull: false,
  interpolation: { escapeValue: false },
})

const translate: Translate = (key, ...values) => i18next.t(key, { ...values[0] })

/** The one source of every text the user reads. */
export const i18n = {
  t: translate,

  /** A list of texts, such as the opening sentences of an invite. */
  list(key: ListKey): string[] {
    const texts: unknown = i18next.t(key, { returnObjects: true })
    return Array.isArray(texts) ? texts.filter((text) => typeof text === 'string') : []
  },

  get language(): string {
    return i18next.language
  },

  changeLanguage: (language: string): Promise<unknown> => i18next.changeLanguage(language),

  /** Calls back with each new language; returns the unsubscribe. */
  subscribeLanguage(listener: (language: string) => void): () => void {
    i18next.on('languageChanged', listener)
    return () => i18next.off('languageChanged', listener)
  },
}

type Page = { documentElement: { lang: string } | null }

/** Keeps the language of the web page equal to that of the app; a phone has no page. */
export function bindDocumentLang(
  source: Pick<typeof i18n, 'language' | 'subscribeLanguage'>,
  page: Page | undefined,
): void {
  const root = page?.documentElement
  if (!root) return
  const follow = (language: string) => {
    if (language) root.lang = language
  }
  follow(source.language)
  source.subscribeLanguage(follow)
}

bindDocumentLang(i18n, globalThis.document)
