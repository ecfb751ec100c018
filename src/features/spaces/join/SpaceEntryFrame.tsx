import type { ReactNode } from 'react'
import { useTranslation } from '@/i18n'
import { goToSpace } from '@/shell/navigation/space'
import { AppText, Button, Notice, ScreenHeader } from '@/ui'
import { Buttons } from '@/ui/controls/Buttons'
import type { useSaving } from '@/ui/fields/useSaving'
import { Box } from '@/ui/layer'
import { LiveNotice } from '@/ui/states/LiveNotice'
import { Centred } from '@/ui/states/QueryState'
import { ActionsBelow } from '../ActionsBelow'
import type { useEntry } from './useEntry'

/** The frame of a form that makes or joins a space, and of the wait that follows. */
export function SpaceEntryFrame({
  name,
  title,
  entry,
  saving,
  submitLabel,
  onSubmit,
  children,
}: {
  /** Begins the test ids of the frame's parts. */
  name: string
  title: string
  entry: ReturnType<typeof useEntry>
  /** Tells below the "fields" what is wrong with them, and in general why the service refused. */
  saving: ReturnType<typeof useSaving<'fields'>>
  submitLabel: string
  onSubmit: () => unknown
  children: ReactNode
}) {
  return (
    <Box flex={1} bg="$background">
      <Box p="$lg">
        <ScreenHeader testID={`${name}-header`} title={title} onBack={entry.exit.cancel} />
      </Box>
      {entry.state === 'member' ? (
        <AlreadyIn name={name} />
      ) : entry.state === 'idle' ? (
        <ActionsBelow
          actions={
            <>
              <LiveNotice testID={`${name}-invalid`} text={saving.errorAt('fields')} />
              <LiveNotice testID={`${name}-refusal`} text={saving.errorAt()} />
              <Buttons>
                <Button testID={`${name}-submit`} busy={saving.busy} onPress={onSubmit}>
                  {submitLabel}
                </Button>
              </Buttons>
            </>
          }
        >
          {children}
        </ActionsBelow>
      ) : (
        <Pending failed={entry.state === 'failed'} onRetry={() => entry.await()} />
      )}
    </Box>
  )
}

/** Which space an invitation is for only the service could tell, so this speaks of any. */
function AlreadyIn({ name }: { name: string }) {
  const { t } = useTranslation()
  return (
    <Box px="$lg" gap="$lg">
      <Notice testID={`${name}-member`} tone="neutral" text={t('space.refusal.membership-limit')} />
      <Buttons>
        <Button testID={`${name}-open`} onPress={goToSpace}>
          {t('space.entry')}
        </Button>
      </Buttons>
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
