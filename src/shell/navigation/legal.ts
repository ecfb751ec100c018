import { PRIVACY_PAGE_URL } from '@/platform/buildSettings'
import { browse } from './moves'

/** The privacy page in the reader's language; it exists in English and Russian. */
const privacyPolicyUrl = (language: string): string =>
  `${PRIVACY_PAGE_URL}?lang=${language === 'ru' ? 'ru' : 'en'}`

export const openPrivacyPolicy = (language: string) => browse(privacyPolicyUrl(language), 'legal')
