import type { ReactNode } from 'react'
import { pressA11y } from '../a11y/pressA11y'
import { type ColorToken, Row, type TextStyleProps, useInSight } from '../layer'
import { AppText } from '../text/AppText'
import { useRowStacked } from '../theme/useRowStacked'
import { FormRow, FormRowDivider, RowBody, RowLabelText } from './FormRow'

interface ValueState {
  value: string | null | undefined
  active: boolean
  failed: boolean
}

function inkOf({ value, active, failed }: ValueState): ColorToken {
  if (failed) return '$dangerText'
  if (active) return '$brandText'
  return value ? '$color' : '$textTertiary'
}

/** Amounts and rates stand in the figures' face; what is being edited grows while it has the room. */
function faceOf(mono: boolean, grown: boolean): TextStyleProps {
  if (mono) return { family: '$mono', size: grown ? '$moneyL' : '$moneyM' }
  return { family: '$body', size: grown ? '$titleS' : '$body' }
}

/** A row of a form that shows a value and opens its editor. */
export function FieldRow({
  label,
  value,
  active = false,
  onPress,
  error,
  mono = false,
  last = false,
  wrap = false,
  icon,
  testID,
}: {
  label: string
  value: string | null | undefined
  /** Its editor is open. */
  active?: boolean
  onPress: () => unknown
  error?: string | null | undefined
  /** The value is an amount or a rate. */
  mono?: boolean
  /** Leaves out the line under the row. */
  last?: boolean
  /** Lets a long value run over several lines. */
  wrap?: boolean
  icon?: ReactNode
  testID?: string
}) {
  const stacked = useRowStacked()
  const failed = Boolean(error)
  const valueText = (
    <AppText
      flex={1}
      color={inkOf({ value, active, failed })}
      numberOfLines={wrap || stacked ? undefined : 1}
      {...faceOf(mono, active && !wrap)}
    >
      {value ?? '—'}
    </AppText>
  )
  return (
    <>
      <FormRow
        ref={useInSight(error)}
        testID={testID}
        active={active}
        failed={failed}
        pressStyle={{ opacity: 0.6 }}
        onPress={onPress}
        {...pressA11y(onPress)}
      >
        <RowBody
          stacked={stacked}
          label={
            <RowLabelText stacked={stacked} active={active} failed={failed}>
              {label}
            </RowLabelText>
          }
        >
          {stacked ? (
            <Row alignItems="center" gap="$md">
              {icon}
              {valueText}
            </Row>
          ) : (
            <>
              {icon}
              {valueText}
            </>
          )}
        </RowBody>
        {error ? (
          <AppText
            testID={testID && `${testID}-error`}
            size="$bodyS"
            color="$dangerText"
            marginTop="$xs"
          >
            {error}
          </AppText>
        ) : null}
      </FormRow>
      {!last && <FormRowDivider />}
    </>
  )
}
