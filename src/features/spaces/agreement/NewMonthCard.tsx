import { useMemo, useState } from 'react'
import { agreementPeriodStart, formatMoney, nextAgreementPeriodStart } from '@/core'
import { spaceMembersQuery } from '@/data/access/spaces'
import { transactionsQuery } from '@/data/access/transactions'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import type { SpaceRecord } from '@/data/schema/records'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { localDayOf, useToday, useTranslation } from '@/i18n'
import { offline } from '@/platform/offline'
import { useStore } from '@/platform/store'
import { AppText, Button, Card, Notice } from '@/ui'
import { Row } from '@/ui/layer'
import { useScreenSheet } from '@/ui/layers/ScreenSheet'
import { AgreementSheet } from './AgreementSheet'
import { closeCard, closedCards } from './marks'
import { type NewMonth, newMonthOf } from './newMonth'
import { rowsOf, useAnswer } from './useAnswer'

/** Tells in the first days of a month what the app has contributed by itself. */
export function NewMonthCard({ space }: { space: SpaceRecord }) {
  const news = useNewMonth(space.id)
  const openSheet = useScreenSheet()
  const change = () =>
    openSheet((close) => (
      <AgreementSheet space={space} occasion="new-month" onDone={close} onClose={close} />
    ))
  return news && <NewMonthNews space={space} news={news} onChange={change} />
}

function useNewMonth(spaceId: string): NewMonth | null {
  const today = useToday()
  const closed = useStore(closedCards)
  const members = rowsOf(useScopedQuery(spaceMembersQuery, spaceId))
  // The app posts whenever it gets to it, also while this shows.
  const day = localDayOf(today)
  const month = { start: agreementPeriodStart(day), end: nextAgreementPeriodStart(day) }
  const posted = rowsOf(useScopedQuery(transactionsQuery.within, month, PERSONAL_SCOPE))
  const about = useMemo(
    () => ({ spaceId, today, closed, members, posted }),
    [spaceId, today, closed, members, posted],
  )
  return useAnswer(about, () => newMonthOf(spaceId, today))
}

function NewMonthNews({
  space,
  news,
  onChange,
}: {
  space: SpaceRecord
  news: NewMonth
  onChange: () => void
}) {
  const { t, locale } = useTranslation()
  const [wasOffline, setWasOffline] = useState(false)
  const change = () => {
    const isOffline = offline.get()
    setWasOffline(isOffline)
    if (!isOffline) onChange()
  }
  const amount = formatMoney(news.amountMinor, news.currency, { locale })
  return (
    <Card testID="new-month-card" gap="$md">
      <AppText size="$titleS" role="heading" aria-level={2}>
        {t('space.agreement.cardTitle')}
      </AppText>
      <AppText testID="new-month-card-text">{t('space.agreement.cardBody', { amount })}</AppText>
      {wasOffline && (
        <Notice
          testID="new-month-card-offline"
          tone="warning"
          text={t('space.agreement.refusal.network')}
        />
      )}
      <Row flexWrap="wrap" gap="$sm">
        <Button testID="new-month-card-change" variant="tonal" onPress={change}>
          {t('space.agreement.cardChange')}
        </Button>
        <Button
          testID="new-month-card-close"
          variant="text"
          onPress={() => closeCard(space.id, news.month)}
        >
          {t('space.agreement.cardClose')}
        </Button>
      </Row>
    </Card>
  )
}
