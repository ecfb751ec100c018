import type { ReactNode } from 'react'
import { type PlainMessageKey, useTranslation } from '@/i18n'
import type { RemoteLoadResult } from '@/services'
import { Button } from '../controls/Button'
import { AppText } from '../text/AppText'
import { useWebDense } from '../theme/wide'
import { Skeleton } from './skeletons'

type FailureTexts = Readonly<Record<'offline' | 'failed' | 'retry', PlainMessageKey>>

/** Draws what only the service knows, once it has answered, or why there is nothing to draw. */
export function ServiceLoad<Data>({
  name,
  texts,
  load,
  onRetry,
  children,
}: {
  /** Begins the test ids. */
  name: string
  /** The words for a failure, or where the catalog has all of them. */
  texts: FailureTexts | 'sessions' | 'signInMethods' | 'mcp.grants' | 'mcp.consent'
  load: { status: 'loading' } | RemoteLoadResult<Data>
  onRetry: () => unknown
  children: (data: Data) => ReactNode
}) {
  const { t } = useTranslation()
  const dense = useWebDense()
  if (load.status === 'loading') return <Skeleton testID={`${name}-loading`} />
  if (load.status === 'ready') return children(load.data)
  const words =
    typeof texts === 'string'
      ? ({
          offline: `${texts}.offline`,
          failed: `${texts}.failed`,
          retry: `${texts}.retry`,
        } as const)
      : texts
  return (
    <>
      <AppText testID={`${name}-${load.status}`} color="$textSecondary">
        {t(words[load.status])}
      </AppText>
      <Button
        testID={`${name}-retry`}
        variant="tonal"
        alignSelf={dense ? 'flex-start' : 'stretch'}
        onPress={onRetry}
      >
        {t(words.retry)}
      </Button>
    </>
  )
}
