import { Box, type ColorToken } from '../layer'

export type ProgressTone = 'brand' | 'warning' | 'danger'

const FILLS: Readonly<Record<ProgressTone, ColorToken>> = {
  brand: '$brand',
  warning: '$warningText',
  danger: '$dangerText',
}

/** A share from 0 to 1; whatever is no number counts as nothing. */
function shareOf(value: number): number {
  return Number.isFinite(value) ? Math.min(1, Math.max(0, value)) : 0
}

/** The thin bar of a share, such as the part of a limit that is spent. */
export function ProgressBar({
  value,
  tone = 'brand',
  testID,
}: {
  value: number
  tone?: ProgressTone
  testID?: string | undefined
}) {
  return (
    <Box
      testID={testID}
      width="100%"
      height="$track"
      borderRadius="$pill"
      bg="$surfaceAlt"
      overflow="hidden"
    >
      <Box
        height="$track"
        borderRadius="$pill"
        bg={FILLS[tone]}
        style={{ width: `${shareOf(value) * 100}%` }}
      />
    </Box>
  )
}
