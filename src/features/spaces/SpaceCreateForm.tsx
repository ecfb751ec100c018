import { useState } from 'react'
import { createSpaceSchema, DISPLAY_NAME_MAX, SPACE_NAME_MAX } from '@/core'
import { useMainCurrency } from '@/data/rates/useMainCurrency'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { useTranslation } from '@/i18n'
import { randomUuid } from '@/platform/random'
import { createSpace, isAuthenticated } from '@/services'
import { openRegister } from '@/shell/navigation/auth'
import { AppText, Field, Notice } from '@/ui'
import { CurrencyPicker } from '@/ui/choices/CurrencyPicker'
import { useSaving } from '@/ui/fields/useSaving'
import { Box } from '@/ui/layer'
import { markFreshSpace } from './agreement/marks'
import { SpaceEntryFrame } from './join/SpaceEntryFrame'
import { useEntry } from './join/useEntry'
import { spaceRefusalKey } from './spaceRefusal'

/** Makes a shared budget. */
export function SpaceCreateForm() {
  const { t } = useTranslation()
  // The service knows a repeated request by it.
  const [id] = useState(randomUuid)
  const [name, setName] = useState('')
  const [chosen, setCurrency] = useState<string | null>(null)
  const [displayName, setDisplayName] = useState('')
  const personal = useMainCurrency(PERSONAL_SCOPE)
  const main = personal.status === 'ready' ? personal.value : null
  const currency = chosen ?? main

  const entry = useEntry(name !== '' || displayName !== '' || (chosen !== null && chosen !== main))
  const saving = useSaving<'fields'>(
    () => {},
    (failure) => t(spaceRefusalKey(failure)),
  )
  const create = () => {
    // What is typed is still here after the registration.
    if (!isAuthenticated()) return openRegister()
    const space = createSpaceSchema.safeParse({ id, name, currency, displayName })
    if (!space.success) return saving.refuse(t('space.form.invalid'), 'fields')
    return saving.save(async () => {
      await createSpace(space.data)
      await markFreshSpace(id)
      entry.await(id)
    })
  }

  return (
    <SpaceEntryFrame
      name="space-create"
      title={t('space.form.title')}
      entry={entry}
      saving={saving}
      submitLabel={t('space.form.createSubmit')}
      onSubmit={create}
    >
      <Field
        testID="space-name"
        label={t('space.form.name')}
        maxLength={SPACE_NAME_MAX}
        value={name}
        onChangeText={setName}
        onSubmitEditing={create}
      />
      <Box gap="$sm">
        {/* The chips leave out most currencies, also that of many a user. */}
        <AppText size="$label" color="$textSecondary">
          {[t('space.form.currency'), currency].filter(Boolean).join(': ')}
        </AppText>
        <CurrencyPicker value={currency} onChange={setCurrency} />
        <Notice
          testID="space-create-currency-lock"
          tone="warning"
          text={t('space.form.currencyHint')}
        />
      </Box>
      <Field
        testID="space-display-name"
        label={t('space.form.displayName')}
        maxLength={DISPLAY_NAME_MAX}
        autoComplete="given-name"
        value={displayName}
        onChangeText={setDisplayName}
        onSubmitEditing={create}
      />
    </SpaceEntryFrame>
  )
}
