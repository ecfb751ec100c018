import type { ReactNode } from 'react'
import { A11Y_HIDDEN } from '../a11y/a11y'
import {
  Box,
  type BoxProps,
  INNER_RING,
  Press,
  type PressProps,
  Row,
  type TxtProps,
  useTheme,
} from '../layer'
import { AppText } from '../text/AppText'
import { hyphenationProps } from '../text/hyphenation'
import { borderWidth } from '../theme/tokens'

/** The card that groups the rows of a form. */
export function FormGroup(props: BoxProps) {
  return <Box bg="$surface" borderRadius="$card" overflow="hidden" {...props} />
}

interface RowState {
  /** The row's value is being edited. */
  active?: boolean
  /** Something is wrong with the value; that shows even while it is edited. */
  failed?: boolean
}

/** The frame of one row; a bar at its start tells its state. */
export function FormRow({ active = false, failed = false, ...props }: PressProps & RowState) {
  const { brand, dangerText } = useTheme()
  const bar = failed ? dangerText : active ? brand : 'transparent'
  return (
    <Press
      py="$md"
      px="$lg"
      minHeight="$touch"
      justifyContent="center"
      bg={active ? '$brandTint' : '$transparent'}
      // The group clips to its corners, so the ring has to lie inside.
      focusStyle={INNER_RING}
      {...props}
      style={{ borderLeftWidth: 3, borderLeftColor: bar }}
    />
  )
}

export function FormRowDivider() {
  return <Box borderBottomWidth={borderWidth.hairline} borderBottomColor="$hairline" />
}

/** A row's label in the colour of the row's state. */
function FormRowLabel({ active = false, failed = false, ...text }: TxtProps & RowState) {
  return (
    <AppText
      size="$label"
      color={failed ? '$dangerText' : active ? '$brandText' : '$textSecondary'}
      width="$rowLabel"
      {...text}
    />
  )
}

/** The label as it stands in a row's body; long words break inside. */
export function RowLabelText({
  children,
  stacked,
  hidden = false,
  ...state
}: RowState & {
  children: string
  stacked: boolean
  /** Keeps the label from being read where the value speaks it. */
  hidden?: boolean
}) {
  return (
    <FormRowLabel
      {...state}
      {...(stacked && { width: '100%' })}
      {...hyphenationProps()}
      {...(hidden && A11Y_HIDDEN)}
    >
      {children}
    </FormRowLabel>
  )
}

/** Label and value side by side, or one above the other where text is large. */
export function RowBody({
  stacked,
  label,
  children,
}: {
  stacked: boolean
  label: ReactNode
  children: ReactNode
}) {
  if (stacked) {
    return (
      <Box testID="form-row-stack" gap="$xs">
        {label}
        {children}
      </Box>
    )
  }
  return (
    <Row alignItems="center" gap="$md">
      {label}
      {children}
    </Row>
  )
}
