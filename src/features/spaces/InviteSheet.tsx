import { useState } from 'react'
import { formatInviteCode } from '@/core'
import { formatDate, useDateFormatPrefs, useTranslation } from '@/i18n'
import { type ShareOutcome, shareText } from '@/platform/shareText'
import type { createInvite } from '@/services'
import { AppText, Button, LiveRegion, Sheet } from '@/ui'
import { Buttons } from '@/ui/controls/Buttons'
import { Box } from '@/ui/layer'
import { LiveNotice } from '@/ui/states/LiveNotice'
import { inviteMessage } from './shareMessage'

export type Invite = Awaited<ReturnType<typeof createInvite>>

/** Shows an invite's code, this once, and sends it to the partner. */
export function InviteSheet({
  invite,
  refusal,
  onRevoke,
  onClose,
}: {
  invite: Invite
  /** Why the code could not be revoked. */
  refusal: string | null
  onRevoke: () => unknown
  onClose: () => void
}) {
  const { t } = useTranslation()
  const prefs = useDateFormatPrefs()
  const [shared, setShared] = useState<ShareOutcome | null>(null)
  const code = formatInviteCode(invite.code)
  const end = new Date(invite.expiresAt)
  const expires = `${formatDate(end, 'dateWeekday', prefs)} ${formatDate(end, 'time', prefs)}`
  return (
    <Sheet
      testID="space-invite-sheet"
      title={t('space.inviteTitle')}
      onClose={onClose}
      footer={
        <>
          <LiveRegion>
            {shared && shared !== 'shared' && (
              <AppText testID="space-invite-copied" size="$bodyS" textAlign="center">
                {t(shared === 'copied' ? 'mcp.settings.copied' : 'mcp.settings.copyFailed')}
              </AppText>
            )}
          </LiveRegion>
          <LiveNotice testID="space-invite-refusal" text={refusal} />
          <Buttons>
            <Button
              testID="space-invite-share"
              onPress={async () => setShared(await shareText(inviteMessage(code, expires, t)))}
            >
              {t('space.share')}
            </Button>
            <Button testID="space-invite-revoke" variant="danger" onPress={onRevoke}>
              {t('space.revokeCode')}
            </Button>
          </Buttons>
        </>
      }
    >
      <Box px="$lg" paddingBottom="$lg" gap="$lg" alignItems="center">
        <AppText
          testID="space-invite-code"
          family="$mono"
          size="$code"
          fontVariant={['tabular-nums']}
          userSelect="text"
        >
          {code}
        </AppText>
        <AppText textAlign="center">{t('space.inviteExpires', { time: expires })}</AppText>
        <AppText size="$bodyS" color="$textTertiary" textAlign="center">
          {t('space.inviteOnce')}
        </AppText>
      </Box>
    </Sheet>
  )
}
