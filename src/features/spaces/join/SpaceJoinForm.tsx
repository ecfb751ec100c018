import { useState } from 'react'
import { acceptInviteSchema, DISPLAY_NAME_MAX, formatInviteCode, INVITE_CODE_LENGTH } from '@/core'
import { useTranslation } from '@/i18n'
import { acceptInvite, isAuthenticated } from '@/services'
import { openRegister } from '@/shell/navigation/auth'
import { offerPush } from '@/shell/pushOffer'
import { AppText, Field } from '@/ui'
import { useSaving } from '@/ui/fields/useSaving'
import { markFreshSpace } from '../agreement/marks'
import { spaceRefusalKey } from '../spaceRefusal'
import { InviteCodeCells } from './InviteCodeCells'
import { SpaceEntryFrame } from './SpaceEntryFrame'
import { useEntry } from './useEntry'

/** Lets the user into a partner's shared budget, by a code that was typed or came with a link. */
export function SpaceJoinForm({
  linkCode,
  onJoined,
}: {
  linkCode?: string
  onJoined?: () => void
}) {
  const { t } = useTranslation()
  const [opened] = useState(() => formatInviteCode(linkCode ?? ''))
  const [code, setCode] = useState(opened)
  const [displayName, setDisplayName] = useState('')
  const entry = useEntry(code !== opened || displayName !== '')
  const saving = useSaving<'fields'>(
    () => {},
    (failure) => t(spaceRefusalKey(failure)),
  )

  const join = () => {
    // What is typed is still here after the registration.
    if (!isAuthenticated()) return openRegister()
    const invite = acceptInviteSchema.safeParse({ code, displayName })
    if (!invite.success) return saving.refuse(t('space.form.invalid'), 'fields')
    return saving.save(async () => {
      const { spaceId } = await acceptInvite(invite.data)
      await markFreshSpace(spaceId)
      onJoined?.()
      entry.await(spaceId)
      void offerPush('shared', t)
    })
  }

  return (
    <SpaceEntryFrame
      name="space-join"
      title={t(linkCode ? 'space.joinLink.title' : 'space.joinTitle')}
      entry={entry}
      saving={saving}
      submitLabel={t(linkCode ? 'space.joinLink.confirm' : 'space.joinSubmit')}
      onSubmit={join}
    >
      {linkCode && <AppText testID="space-join-link-body">{t('space.joinLink.body')}</AppText>}
      <InviteCodeCells
        testID="space-join-code"
        label={t('space.joinCode')}
        value={code}
        onChangeText={(typed) => setCode(formatInviteCode(typed))}
        onSubmitEditing={join}
      />
      <AppText size="$bodyS" color="$textSecondary">
        {t('space.joinHint', { length: INVITE_CODE_LENGTH })}
      </AppText>
      <Field
        testID="space-display-name"
        label={t('space.form.displayName')}
        placeholder={t('space.joinNamePlaceholder')}
        maxLength={DISPLAY_NAME_MAX}
        autoComplete="given-name"
        value={displayName}
        onChangeText={setDisplayName}
        onSubmitEditing={join}
      />
    </SpaceEntryFrame>
  )
}
