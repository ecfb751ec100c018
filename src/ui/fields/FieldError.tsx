import { LiveRegion } from '../a11y/LiveRegion'
import { AppText } from '../text/AppText'

/** What is wrong with the field above; read out when it appears. */
export function FieldError({
  id,
  testID,
  text,
}: {
  id?: string
  testID?: string | undefined
  text: string | undefined
}) {
  return (
    <LiveRegion>
      {text ? (
        <AppText id={id} testID={testID} size="$bodyS" color="$dangerText" marginTop="$xs">
          {text}
        </AppText>
      ) : null}
    </LiveRegion>
  )
}
