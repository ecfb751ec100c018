import { Txt, type TxtProps } from '../layer'

/** The one text component: every text of the app but its amounts. */
export function AppText(props: TxtProps) {
  return <Txt family="$body" size="$body" color="$color" {...props} />
}
