import { AppText } from '@/ui'
import { A11Y_HIDDEN } from '@/ui/a11y/a11y'
import type { TextSize } from '@/ui/layer'
import { SEPARATOR } from './rowText'

/** Parts the texts of a line for the eye; screen readers pause by themselves. */
export function Separator({ size = '$bodyS', testID }: { size?: TextSize; testID?: string }) {
  return (
    <AppText testID={testID} size={size} color="$textSecondary" flexShrink={0} {...A11Y_HIDDEN}>
      {SEPARATOR}
    </AppText>
  )
}
