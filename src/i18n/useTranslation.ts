import { useMemo, useSyncExternalStore } from 'react'
import { i18n, type Translate } from './i18n'
import { type DateLocale, localeOf } from './locale'

/** The language in use, in a component that redraws when it changes. */
export const useLanguage = (): string =>
  useSyncExternalStore(i18n.subscribeLanguage, currentLanguage, currentLanguage)

const currentLanguage = () => i18n.language

/** Texts for a component. `t` is a new function after each change of language. */
export function useTranslation(): { t: Translate; language: string; locale: DateLocale } {
  const language = useLanguage()
  return useMemo(
    () => ({
      t: (key, ...values) => i18n.t(key, ...values),
      language,
      /** The language in which amounts and dates are written. */
      locale: localeOf(language),
    }),
    [language],
  )
}
