import { LiveRegion } from '../a11y/LiveRegion'
import { useInSight } from '../layer'
import { AppText } from '../text/AppText'

/** What went wrong with a form as a whole; read out when it appears. */
export function ErrorText({ testID, text }: { testID: string; text: string | null | undefined }) {
  return (
    // Screen readers hear only regions that stood there before. Empty, it takes no gap in a column.
    <LiveRegion
      ref={useInSight(text)}
      testID={`${testID}-live`}
      position={text ? 'relative' : 'absolute'}
    >
      {text && (
        <AppText testID={testID} color="$dangerText">
          {text}
        </AppText>
      )}
    </LiveRegion>
  )
}
