import { useAnnounced } from '../a11y/LiveRegion'
import { Txt, type TxtProps } from '../layer'

/** The one text component: every text of the app but its amounts. */
export function AppText(props: TxtProps) {
  useAnnounced(props.children)
  return <Txt family="$body" size="$body" color="$color" {...props} />
}
