import { useState } from 'react'
import { useTranslation } from '@/i18n'
import { AppText, Button } from '@/ui'
import { TextLink } from '@/ui/controls/TextLink'
import { PasswordField } from '@/ui/fields/PasswordField'
import { Box } from '@/ui/layer'
import { ErrorText } from '@/ui/states/ErrorText'

/** The address has an account already: its password connects Google to it. */
export function GoogleLinkStep({
  pending,
  failure,
  onSubmit,
  onRetry,
  onForgot,
}: {
  pending: boolean
  /** Ends the step: each password takes a new sign-in at Google. */
  failure: string | null
  onSubmit: (password: string) => unknown
  onRetry: () => unknown
  onForgot: (() => unknown) | undefined
}) {
  const { t } = useTranslation()
  const [password, setPassword] = useState('')
  const submit = () => (password === '' || pending ? undefined : onSubmit(password))
  return (
    <Box gap="$lg">
      <AppText testID="google-link-title" size="$titleM" role="heading" aria-level={2}>
        {t('auth.google.linkTitle')}
      </AppText>
      <AppText>{t('auth.google.linkBody')}</AppText>
      {failure === null && (
        <PasswordField
          testID="google-link-password"
          label={t('auth.password')}
          disabled={pending}
          autoFocus
          value={password}
          onChangeText={setPassword}
          onSubmitEditing={submit}
        />
      )}
      <ErrorText testID="google-link-error" text={failure} />
      {failure === null ? (
        <Button
          testID="google-link-submit"
          busy={pending}
          disabled={password === ''}
          onPress={submit}
        >
          {t(pending ? 'auth.google.linkPending' : 'auth.google.linkAction')}
        </Button>
      ) : (
        <Button testID="google-link-retry" onPress={onRetry}>
          {t('auth.google.linkRetry')}
        </Button>
      )}
      {onForgot && (
        <TextLink testID="google-link-forgot" onPress={onForgot}>
          {t('auth.forgot.link')}
        </TextLink>
      )}
    </Box>
  )
}
