import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useLayoutEffect,
  useMemo,
  useState,
} from 'react'
import { pressA11y } from '../a11y/pressA11y'
import { Press, Row } from '../layer'
import { AppText } from '../text/AppText'
import { useRowStacked } from '../theme/useRowStacked'
import { FormRow, FormRowDivider, RowBody, RowLabelText } from './FormRow'

/** What a row offers the values inside it. */
interface InlineRowLabel {
  readonly label: string
  /** Takes over reading the label aloud; returns the way to give that back. */
  readonly claim: () => () => void
}

const InlineRowContext = createContext<InlineRowLabel | null>(null)

/** A row of a form that holds its controls itself. */
export function InlineRow({
  label,
  children,
  last = false,
}: {
  label: string
  children: ReactNode
  /** Leaves out the line under the row. */
  last?: boolean
}) {
  const stacked = useRowStacked()
  const [claims, setClaims] = useState(0)
  const claim = useCallback(() => {
    setClaims((count) => count + 1)
    return () => setClaims((count) => count - 1)
  }, [])
  const context = useMemo(() => ({ label, claim }), [label, claim])
  return (
    <>
      <FormRow>
        <RowBody
          stacked={stacked}
          label={
            <RowLabelText stacked={stacked} hidden={claims > 0}>
              {label}
            </RowLabelText>
          }
        >
          <InlineRowContext value={context}>
            <Row flexWrap="wrap" alignItems="center" gap="$sm" flex={stacked ? undefined : 1}>
              {children}
            </Row>
          </InlineRowContext>
        </RowBody>
      </FormRow>
      {!last && <FormRowDivider />}
    </>
  )
}

/** How a value is read out: after its label. */
export function rowValueName(label: string | null | undefined, value: string): string {
  return label ? `${label}, ${value}` : value
}

/** A value inside an `InlineRow` that opens its editor. */
export function RowValue({
  children,
  onPress,
  testID,
  label,
}: {
  children: string
  onPress: () => unknown
  testID?: string
  /** Read in place of the row's own label. */
  label?: string
}) {
  const row = useContext(InlineRowContext)
  const claim = row?.claim
  // Before the first paint, so that a screen reader never meets the label twice.
  useLayoutEffect(() => claim?.(), [claim])
  return (
    <Press
      testID={testID}
      pressStyle={{ opacity: 0.6 }}
      hitSlop={{ top: 12, bottom: 12, left: 6, right: 6 }}
      onPress={onPress}
      {...pressA11y(onPress, 'button', { label: rowValueName(label ?? row?.label, children) })}
    >
      <AppText>{children}</AppText>
    </Press>
  )
}
