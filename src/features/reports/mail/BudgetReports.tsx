import { Fragment, useState } from 'react'
import type { ReportSubscription } from '@/core'
import type { SpaceRecord } from '@/data/schema/records'
import { useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import {
  keepPeriod,
  type ReportPeriod,
  setDetailed,
  turnOff,
  turnOn,
} from '@/services/reports/subscriptions'
import { AppText, Button, Card, Notice, SectionHeader, SegmentedControl } from '@/ui'
import { Switch } from '@/ui/controls/Switch'
import { Box } from '@/ui/layer'
import { RowDivider } from '@/ui/lists/DayList'
import { type ChannelRow, channelRow } from './channelRows'
import type { ReportSettingsModel } from './reportSettings'

/** The reports of one budget, a row for each way in which they can come. */
export function BudgetReports({
  space,
  model,
  subscriptions,
}: {
  /** Null for the personal budget. */
  space: SpaceRecord | null
  model: ReportSettingsModel
  subscriptions: readonly ReportSubscription[]
}) {
  const { t } = useTranslation()
  const spaceId = space?.id ?? null
  return (
    <Box testID={`report-settings-section-${spaceId ?? 'personal'}`} gap="$sm">
      <SectionHeader title={space?.name ?? t('reportSettings.personal')} />
      {space && (
        <AppText size="$caption" color="$textSecondary">
          {t('reportSettings.sharedHint')}
        </AppText>
      )}
      <Card gap="$md">
        {model.channels.map((channel, index) => (
          <Fragment key={channel}>
            {index > 0 && <RowDivider />}
            <Channel row={channelRow(subscriptions, { spaceId, channel })} model={model} />
          </Fragment>
        ))}
      </Card>
    </Box>
  )
}

function Channel({ row, model }: { row: ChannelRow; model: ReportSettingsModel }) {
  const { t } = useTranslation()
  const { spaceId, channel } = row
  const name = `report-settings-${spaceId ?? 'personal'}-${channel}`
  return (
    <Box gap="$md">
      <Switch
        testID={name}
        label={t(`reportSettings.channel.${channel}`)}
        value={row.on}
        onChange={(on) => void model.run(on ? turnOn(row) : turnOff(row), name)}
      />
      {row.on && <Period name={name} row={row} model={model} />}
      {row.on && channel === 'email' && (
        <Switch
          testID={`${name}-detailed`}
          label={t('reportSettings.detailed')}
          hint={t('reportSettings.detailedHint')}
          value={row.detailed}
          onChange={(detailed) => void model.run(setDetailed(spaceId, detailed))}
        />
      )}
    </Box>
  )
}

/** Weeks or months; where both are on, the user is asked to keep one. */
function Period({
  name,
  row,
  model,
}: {
  name: string
  row: ChannelRow
  model: ReportSettingsModel
}) {
  const { t } = useTranslation()
  const { busy } = useStore(model.state)
  const [wanted, setWanted] = useState<ReportPeriod>('month')
  return (
    <>
      <SegmentedControl
        items={PERIODS.map((value) => ({
          value,
          label: t(`reportSettings.period.${value}`),
          testID: `${name}-period-${value}`,
        }))}
        value={row.period}
        onChange={(period) => {
          if (busy) return
          setWanted(period)
          void model.run(keepPeriod(row, period))
        }}
      />
      {row.bothPeriods && (
        <Box testID={`${name}-both`} gap="$md">
          <Notice tone="warning" text={t('reportSettings.bothPeriods')} />
          <Button
            testID={`${name}-keep`}
            variant="tonal"
            busy={busy}
            onPress={() => model.run(keepPeriod(row, wanted))}
          >
            {t(`reportSettings.keepOnly.${wanted}`)}
          </Button>
        </Box>
      )}
    </>
  )
}

const PERIODS = ['month', 'week'] as const satisfies readonly ReportPeriod[]
