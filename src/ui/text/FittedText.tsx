import type { TxtProps } from '../layer'
import { AppText } from './AppText'
import { useFitText } from './fitText'

/** A short name that has to be read whole: it shrinks where its line has no room for it. */
export function FittedText(props: TxtProps) {
  const fitting = useFitText(true)
  return <AppText {...props} {...fitting} />
}
