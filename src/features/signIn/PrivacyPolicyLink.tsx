import { useTranslation } from '@/i18n'
import { openPrivacyPolicy } from '@/shell/navigation/legal'
import { TextLink } from '@/ui/controls/TextLink'

export function PrivacyPolicyLink() {
  const { t, language } = useTranslation()
  return (
    <TextLink testID="privacy-policy-link" onPress={() => openPrivacyPolicy(language)}>
      {t('legal.privacyPolicy')}
    </TextLink>
  )
}
