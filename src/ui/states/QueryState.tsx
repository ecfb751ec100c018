import { type ReactNode, useEffect, useReducer } from 'react'
import { type NotReady, waitShown } from '@/data/live/load'
import { appNow, useTranslation } from '@/i18n'
import { QUIET_WAIT_MS } from '@/platform/deadlines'
import { Button } from '../controls/Button'
import { Box } from '../layer'
import { AppText } from '../text/AppText'
import { ExcludedRowsNote } from './ExcludedRowsNote'
import { Notice } from './Notice'
import { Skeleton } from './skeletons'

/** What a screen shows while its data is not ready. */
export function QueryState({
  state,
  entryHint = false,
}: {
  state: NotReady
  /** For screens that enter or check an amount. */
  entryHint?: boolean
}) {
  const { t } = useTranslation()
  if (state.status === 'loading') {
    return (
      <Centred>
        <QuietSkeleton since={state.since} />
      </Centred>
    )
  }
  if (state.status === 'no-currency') return <NoCurrency unknown={state.unknown} />
  if (state.status === 'failed') {
    return (
      <Explanation
        title={t('state.failed.title')}
        body={t('state.failed.body')}
        retry={state.retry && { label: t('state.failed.retry'), onPress: state.retry }}
      />
    )
  }
  switch (state.why) {
    case 'no-owner':
      return <Explanation body={t('state.stuck.noOwner.body')} />
    case 'awaiting-first-sync':
      return (
        <Explanation
          title={t('state.stuck.awaitingSync.title')}
          body={t(entryHint ? 'state.stuck.awaitingSync.entry' : 'state.stuck.awaitingSync.body')}
        />
      )
    case 'timeout':
      return (
        <Explanation
          title={t('state.stuck.timeout.title')}
          body={t('state.stuck.timeout.body')}
          note={<ExcludedRowsNote centred count={state.leftOut ?? 0} />}
          retry={state.retry && { label: t('state.stuck.timeout.retry'), onPress: state.retry }}
        />
      )
  }
}

/** Nothing can be reckoned without a main currency; one that a newer version wrote is named. */
function NoCurrency({ unknown }: { unknown: string | undefined }) {
  const { t } = useTranslation()
  if (unknown !== undefined) {
    return (
      <Box p="$lg">
        <Notice
          testID="budget-bad-currency"
          tone="warning"
          text={t('settings.currencyUnrecognized', { code: unknown })}
        />
      </Box>
    )
  }
  return (
    <Centred>
      <AppText color="$textSecondary" textAlign="center">
        {t('state.notComputed')}
      </AppText>
    </Centred>
  )
}

/** Tells that the record a screen was opened for is gone. */
export function NotFoundState() {
  const { t } = useTranslation()
  return (
    <Centred>
      <AppText color="$textSecondary" textAlign="center">
        {t('state.notFound')}
      </AppText>
    </Centred>
  )
}

/** The middle of a screen that has nothing else to show. */
export function Centred({ children }: { children: ReactNode }) {
  return (
    <Box flex={1} alignItems="center" justifyContent="center" gap="$md" p="$xxl">
      {children}
    </Box>
  )
}

/** What happened, what it means for the user's records, and what they can do. */
export function Explanation({
  title,
  body,
  note,
  retry,
}: {
  title?: string
  body: string
  note?: ReactNode
  retry?: { label: string; onPress: () => unknown } | undefined
}) {
  return (
    <Centred>
      {title && <AppText textAlign="center">{title}</AppText>}
      <AppText size="$bodyS" color="$textSecondary" textAlign="center">
        {body}
      </AppText>
      {note}
      {retry && <Button onPress={retry.onPress}>{retry.label}</Button>}
    </Centred>
  )
}

/** A placeholder that most loads are too quick to show. */
function QuietSkeleton({ since }: { since: number }) {
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  const shown = waitShown(since, appNow().getTime())
  useEffect(() => {
    if (shown) return
    const left = since + QUIET_WAIT_MS - appNow().getTime() + 1
    const timer = setTimeout(redraw, Math.max(0, left))
    return () => clearTimeout(timer)
  }, [since, shown])
  return shown ? <Skeleton testID="query-state-skeleton" /> : null
}
