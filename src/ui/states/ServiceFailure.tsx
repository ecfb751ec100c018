import { Button } from '../controls/Button'
import { AppText } from '../text/AppText'

/** Why something that only the service knows isn't shown, and the way to ask it again. */
export function ServiceFailure({
  name,
  status,
  text,
  retryLabel,
  onRetry,
}: {
  /** Begins the test ids. */
  name: string
  status: 'offline' | 'failed'
  text: string
  retryLabel: string
  onRetry: () => unknown
}) {
  return (
    <>
      <AppText testID={`${name}-${status}`} color="$textSecondary">
        {text}
      </AppText>
      <Button testID={`${name}-retry`} variant="tonal" alignSelf="flex-start" onPress={onRetry}>
        {retryLabel}
      </Button>
    </>
  )
}
