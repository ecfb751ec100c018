import { useState } from 'react'
import { skipRecurringOccurrence } from '@/data/access/recurring'
import { useTranslation } from '@/i18n'
import { DOUBLE_TAP_MS } from '@/platform/deadlines'
import { sleep } from '@/platform/patience'
import { openConfirmOccurrence } from '@/shell/navigation/recurring'
import { AppText, Button, LiveRegion } from '@/ui'
import { Box, Row } from '@/ui/layer'
import type { PendingOccurrence } from './model'

/** A reminder's oldest open day, and what its author can do about it. */
export function RecurringPending({
  templateId,
  title,
  pending,
  dateText,
  canAct,
}: {
  templateId: string
  title: string
  pending: PendingOccurrence
  /** The day of the occurrence as shown. */
  dateText: string
  canAct: boolean
}) {
  const { t } = useTranslation()
  const [skipping, setSkipping] = useState(false)
  const [failed, setFailed] = useState(false)

  const skip = async () => {
    setFailed(false)
    setSkipping(true)
    try {
      await skipRecurringOccurrence(templateId, pending.day)
      // The next day takes this one's place, and a double tap must not skip it too.
      await sleep(DOUBLE_TAP_MS)
    } catch {
      setFailed(true)
    }
    setSkipping(false)
  }

  const more = pending.more > 0 && t('recurring.pendingMore', { count: pending.more })
  return (
    <Box testID={`recurring-pending-${templateId}`}>
      <Row
        flexWrap="wrap"
        alignItems="center"
        justifyContent="space-between"
        columnGap="$md"
        rowGap="$sm"
      >
        <AppText size="$bodyS" color="$warningText" flexShrink={1}>
          {[t('recurring.pending', { date: dateText }), more].filter(Boolean).join(' · ')}
        </AppText>
        {canAct && (
          <Row gap="$sm" flexWrap="wrap" maxW="100%">
            <Button
              testID={`recurring-confirm-${templateId}`}
              variant="tonal"
              aria-label={t('recurring.confirmA11y', { title, date: dateText })}
              onPress={() => openConfirmOccurrence(templateId, pending.day)}
            >
              {t('recurring.confirm')}
            </Button>
            <Button
              testID={`recurring-skip-${templateId}`}
              variant="text"
              busy={skipping}
              aria-label={t('recurring.skipA11y', { title, date: dateText })}
              onPress={skip}
            >
              {t('recurring.skip')}
            </Button>
          </Row>
        )}
      </Row>
      <LiveRegion testID={`recurring-skip-failed-${templateId}`}>
        {failed && (
          <AppText size="$bodyS" color="$dangerText" paddingTop="$sm">
            {t('recurring.skipFailed')}
          </AppText>
        )}
      </LiveRegion>
    </Box>
  )
}
