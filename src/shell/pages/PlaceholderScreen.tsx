import { useState } from 'react'
import { useTranslation } from '@/i18n'
import { AppText, Field } from '@/ui'
import { Box } from '@/ui/layer'
import { Centred } from '@/ui/states/QueryState'
import { useDiscardGuard } from '../leaving/useDiscardGuard'

/** Holds the place of a screen that is still to be written. */
export function PlaceholderScreen() {
  const { t } = useTranslation()
  return (
    <Centred>
      <AppText color="$textSecondary" textAlign="center">
        {t('state.toCome')}
      </AppText>
    </Centred>
  )
}

/** Holds the place of a form: what is typed into it counts as unsaved. */
export function PlaceholderForm() {
  const { t } = useTranslation()
  const [text, setText] = useState('')
  useDiscardGuard(text !== '')
  return (
    <Box flex={1} bg="$background" p="$lg">
      <Field label={t('state.toCome')} value={text} onChangeText={setText} />
    </Box>
  )
}
