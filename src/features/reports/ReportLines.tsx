import type { ReactNode } from 'react'
import { percentValueText, type ReportChange } from '@/core'
import { useTranslation } from '@/i18n'
import { AppText, Card, Money, SectionHeader } from '@/ui'
import { Box, Row, type TextStyleToken } from '@/ui/layer'
import { AmountRow } from '@/ui/lists/AmountRow'

/** The text sizes of the report, which its placeholder copies. */
export const REPORT_TEXT = {
  title: '$label',
  label: '$body',
  figure: '$moneyS',
  net: '$moneyM',
  tile: '$moneyL',
} as const satisfies Record<string, TextStyleToken>

/** One card of the report. */
export function ReportSection({
  testID,
  title,
  children,
}: {
  testID: string
  title: string
  children: ReactNode
}) {
  return (
    <Card testID={testID} gap="$md">
      <SectionHeader title={title} />
      {children}
    </Card>
  )
}

/** A figure with its name, and what there is to say about it below the name. */
export function ReportLine({
  testID,
  label,
  hint,
  children,
}: {
  testID?: string
  label: ReactNode
  hint?: string | undefined
  children: ReactNode
}) {
  return (
    <AmountRow
      testID={testID}
      // An icon has no baseline to share with the figure.
      alignItems={typeof label === 'string' ? 'baseline' : 'center'}
      label={
        <>
          {typeof label === 'string' ? (
            <AppText size={REPORT_TEXT.label} color="$textSecondary">
              {label}
            </AppText>
          ) : (
            label
          )}
          {hint && (
            <AppText testID={testID && `${testID}-hint`} size="$bodyS" color="$textTertiary">
              {hint}
            </AppText>
          )}
        </>
      }
    >
      {children}
    </AmountRow>
  )
}

/** A remark about the figures. */
export function ReportNote({ testID, children }: { testID: string; children: string }) {
  return (
    <AppText testID={testID} size="$bodyS" color="$textSecondary">
      {children}
    </AppText>
  )
}

/** How much more or less it was than in the period before. */
export function ChangeLine({
  change: { diff, percent },
  currency,
  testID,
  align = 'end',
}: {
  change: ReportChange
  currency: string
  testID?: string
  align?: 'start' | 'end'
}) {
  const { t } = useTranslation()
  const percentText = usePercentText()
  return (
    <Row
      testID={testID}
      flexWrap="wrap"
      alignItems="baseline"
      justifyContent={align === 'end' ? 'flex-end' : 'flex-start'}
      columnGap="$sm"
    >
      <AppText size="$caption" color="$textTertiary">
        {t('report.vsPrevious')}
      </AppText>
      <Money amount={diff} currency={currency} size="$moneyS" tone="muted" explicitSign />
      {percent !== null && (
        <AppText
          testID={testID && `${testID}-percent`}
          size={REPORT_TEXT.figure}
          color="$textSecondary"
        >
          {percentText(percent, 'always')}
        </AppText>
      )}
    </Row>
  )
}

/** Writes a whole percentage. */
export function usePercentText(): (percent: number, sign?: 'negative' | 'always') => string {
  const { t } = useTranslation()
  return (percent, sign = 'negative') =>
    t('report.percent', { value: percentValueText(percent, sign) })
}

/** Keeps the lines of one group closer together than the groups. */
export function ReportGroup({ testID, children }: { testID?: string; children: ReactNode }) {
  return (
    <Box testID={testID} gap="$xs">
      {children}
    </Box>
  )
}
