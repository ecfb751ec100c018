import type { ReactNode } from 'react'
import { useTranslation } from '@/i18n'
import { AppText, Button, ScreenHeader } from '@/ui'
import { Box } from '@/ui/layer'
import { DockSpacer, ScreenScroll } from '@/ui/page/scroll'
import { Centred } from '@/ui/states/QueryState'
import type { useEntry } from './useEntry'

/** The frame of a form that makes or joins a space, and of the wait that follows. */
export function EntryScreen({
  name,
  title,
  entry,
  footer,
  children,
}: {
  /** Begins the test ids of the frame's parts. */
  name: string
  title: string
  entry: ReturnType<typeof useEntry>
  /** Stays in sight below the form. */
  footer: ReactNode
  children: ReactNode
}) {
  const { t } = useTranslation()
  return (
    <Box flex={1} bg="$background">
      <Box p="$lg">
        <ScreenHeader
          testID={`${name}-header`}
          title={title}
          backLabel={t('common.back')}
          onBack={entry.exit.cancel}
        />
      </Box>
      {entry.state === 'idle' ? (
        <>
          <ScreenScroll flex={1}>
            <Box px="$lg" paddingBottom="$lg" gap="$lg">
              {children}
            </Box>
          </ScreenScroll>
          <Box p="$lg" gap="$md">
            {footer}
          </Box>
          <DockSpacer />
        </>
      ) : (
        <Pending failed={entry.state === 'failed'} onRetry={() => entry.await()} />
      )}
    </Box>
  )
}

function Pending({ failed, onRetry }: { failed: boolean; onRetry: () => void }) {
  const { t } = useTranslation()
  return (
    <Centred>
      <AppText testID={failed ? 'space-pending-failed' : 'space-pending'} textAlign="center">
        {t(failed ? 'space.pendingFailed' : 'space.pending')}
      </AppText>
      {failed && (
        <Button testID="space-pending-retry" onPress={onRetry}>
          {t('space.retry')}
        </Button>
      )}
    </Centred>
  )
}
