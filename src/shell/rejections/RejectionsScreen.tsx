import { dismissRejection, rejectionsQuery } from '@/data/access/rejections'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { useTranslation } from '@/i18n'
import { errorText } from '@/platform/errorText'
import { AppText, Button, Card, Money, Notice, QueryState } from '@/ui'
import { Box, Row } from '@/ui/layer'
import { PushedScreen } from '@/ui/page/PushedScreen'
import { STATUS_FILL, STATUS_INK_ROLE } from '../dock/StatusBanner'
import { closeRejections } from '../navigation/rejections'
import { describeRejection, type RejectionView, TAG_TONE } from './rejectionView'

/** The changes that the service refused, the newest first. */
export function RejectionsScreen() {
  const { t, language } = useTranslation()
  const load = useScopedQuery(rejectionsQuery.list)
  return (
    <PushedScreen
      testID="rejections"
      title={t('rejections.title')}
      onBack={closeRejections}
      backLabel={t('rejections.back')}
    >
      {load.status !== 'ready' ? (
        <QueryState state={load} />
      ) : load.value.length === 0 ? (
        <AppText testID="rejections-empty" color="$textTertiary">
          {t('rejections.empty')}
        </AppText>
      ) : (
        <>
          <AppText size="$bodyS" color="$textSecondary">
            {t('rejections.intro')}
          </AppText>
          {load.value.map((row) => (
            <RejectionCard key={row.id} view={describeRejection(row, language)} />
          ))}
        </>
      )}
    </PushedScreen>
  )
}

function RejectionCard({ view }: { view: RejectionView }) {
  const { t } = useTranslation()
  const { id, amount } = view
  return (
    <Card testID={`rejection-${id}`} gap="$md">
      <Tag testID="rejection-tag" tone={TAG_TONE[view.kind]} label={t(view.tag)} />
      <Row gap="$md" alignItems="baseline" justifyContent="space-between">
        <AppText testID="rejection-headline" fontWeight="500" flex={1}>
          {view.what(t)}
        </AppText>
        {amount && (
          <Money
            testID="rejection-amount"
            amount={amount.minor}
            currency={amount.currency}
            type={amount.type}
          />
        )}
      </Row>
      <Notice testID="rejection-reason" tone="neutral" text={t(view.reason)} />
      <Button testID={`rejection-dismiss-${id}`} variant="tonal" onPress={() => dismiss(id)}>
        {t('rejections.dismiss')}
      </Button>
    </Card>
  )
}

/** A card that could not be removed stays, and its button can be pressed again. */
const dismiss = (id: string): Promise<void> =>
  dismissRejection(id).catch((error: unknown) =>
    console.warn(`[rejections] запись не убрана из списка: ${errorText(error)}`),
  )

export function Tag({
  tone,
  label,
  testID,
}: {
  tone: 'warning' | 'danger'
  label: string
  testID: string
}) {
  return (
    <Box
      testID={testID}
      alignSelf="flex-start"
      px="$md"
      py="$xs"
      borderRadius="$pill"
      bg={STATUS_FILL[tone]}
    >
      <AppText size="$label" color={`$${STATUS_INK_ROLE[tone]}`}>
        {label}
      </AppText>
    </Box>
  )
}
