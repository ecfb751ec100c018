import type { ReactNode } from 'react'
import { useTranslation } from '@/i18n'
import { Button, Notice } from '@/ui'
import { TextLink } from '@/ui/controls/TextLink'
import { Box } from '@/ui/layer'
import { ErrorText } from '@/ui/states/ErrorText'

/** Google knows the user and Kavro doesn't yet: the terms of the account are all that is missing. */
export function GoogleSignupStep({
  pending,
  error,
  onSubmit,
  onCancel,
  children: terms,
}: {
  pending: boolean
  error: string | null
  onSubmit: () => unknown
  onCancel: () => unknown
  children: ReactNode
}) {
  const { t } = useTranslation()
  return (
    <Box testID="google-signup-step" gap="$lg">
      <Notice testID="google-signup-body" tone="neutral" text={t('auth.google.signupBody')} />
      {terms}
      <ErrorText testID="google-signup-error" text={error} />
      <Button testID="google-signup-submit" busy={pending} onPress={onSubmit}>
        {t(pending ? 'auth.pendingRegister' : 'auth.google.signupAction')}
      </Button>
      <TextLink testID="google-signup-cancel" onPress={onCancel}>
        {t('auth.google.signupOther')}
      </TextLink>
    </Box>
  )
}
