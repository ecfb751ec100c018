import { useEffect, useEffectEvent, useState } from 'react'
import type { SessionView } from '@/core'
import { appNow, useTranslation } from '@/i18n'
import { loadSessions, useRemoteLoad } from '@/services'
import { closeSessions } from '@/shell/navigation/sessions'
import { offerPush } from '@/shell/pushOffer'
import { AppText, Button } from '@/ui'
import { Box } from '@/ui/layer'
import { ActionRow } from '@/ui/lists/ActionRow'
import { RowsCard } from '@/ui/lists/LinkRow'
import { PushedScreen } from '@/ui/page/PushedScreen'
import { ServiceLoad } from '@/ui/states/ServiceLoad'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { OfOneUser } from '../identity/OfOneUser'
import { EndSessions } from './EndSessions'
import type { Ending } from './ending'
import { type SessionRow, sessionRow } from './sessionRow'

/** Where the account is signed in, and the way to end that. */
export const SessionsScreen = () => (
  <OfOneUser>
    <Sessions />
  </OfOneUser>
)

function Sessions() {
  const { t } = useTranslation()
  const wide = useWideWeb()
  const { load, reload } = useRemoteLoad(loadSessions)
  const [ending, setEnding] = useState<Ending | null>(null)
  useLoginNoticeOffer(load.status === 'ready')

  const sessions = load.status === 'ready' ? load.data : []
  const others = sessions.length > 1 ? sessions.filter(({ current }) => !current).length : 0
  const endOthers = others > 0 && !ending && (
    <Button
      testID="sessions-revoke-others"
      variant="tonal"
      aria-label={t('sessions.revokeOthersA11y', { count: others })}
      onPress={() => setEnding({ kind: 'others', count: others })}
    >
      {t('sessions.revokeOthers')}
    </Button>
  )

  return (
    <PushedScreen
      testID="sessions"
      title={t('sessions.title')}
      backLabel={t('sessions.back')}
      onBack={closeSessions}
      trailing={wide && endOthers}
    >
      {ending ? (
        <Box width="100%" maxW="$formMax">
          <EndSessions
            ending={ending}
            onCancel={() => setEnding(null)}
            onDone={() => {
              setEnding(null)
              void reload()
            }}
          />
        </Box>
      ) : (
        <ServiceLoad name="sessions" texts="sessions" load={load} onRetry={reload}>
          {() => (
            <>
              <SessionList sessions={sessions} onEnd={(row) => setEnding({ kind: 'one', row })} />
              {!wide && endOthers}
            </>
          )}
        </ServiceLoad>
      )}
    </PushedScreen>
  )
}

function SessionList({
  sessions,
  onEnd,
}: {
  sessions: readonly SessionView[]
  onEnd: (row: SessionRow) => void
}) {
  const { t, locale } = useTranslation()
  if (sessions.length === 0) {
    return <AppText testID="sessions-empty">{t('sessions.empty')}</AppText>
  }
  return (
    <RowsCard>
      {sessions.map((session) => {
        const row = sessionRow(session, appNow(), locale, t)
        return <SessionEntry key={row.id} row={row} onEnd={() => onEnd(row)} />
      })}
    </RowsCard>
  )
}

/** Offers word of new sign-ins, once a visit. */
function useLoginNoticeOffer(loaded: boolean): void {
  const { t } = useTranslation()
  const [offered, setOffered] = useState(false)
  const offer = useEffectEvent(() => {
    setOffered(true)
    void offerPush('security', t)
  })
  useEffect(() => {
    if (loaded && !offered) offer()
  }, [loaded, offered])
}

function SessionEntry({ row, onEnd }: { row: SessionRow; onEnd: () => void }) {
  const { t } = useTranslation()
  const { id, current, device, started, active } = row
  const here = current && t('sessions.thisDevice')
  return (
    <ActionRow
      testID={`session-${id}`}
      spoken={[device, here, active].filter(Boolean).join('. ')}
      action={
        !current && {
          testID: `session-revoke-${id}`,
          label: t('sessions.revoke'),
          spoken: t('sessions.revokeA11y', { label: device }),
          onPress: onEnd,
        }
      }
    >
      <AppText fontWeight="600">{device}</AppText>
      {here && (
        <AppText testID="session-current" size="$bodyS" color="$brandText">
          {here}
        </AppText>
      )}
      {started && (
        <AppText size="$bodyS" color="$textSecondary">
          {started}
        </AppText>
      )}
      <AppText size="$bodyS" color="$textSecondary">
        {active}
      </AppText>
    </ActionRow>
  )
}
