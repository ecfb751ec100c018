/** The language in which dates and amounts are written. */
export type DateLocale = 'ru' | 'en'

/** "ru" for Russian; every other interface language reads dates the English way. */
export const localeOf = (language: string): DateLocale => (language === 'ru' ? 'ru' : 'en')
