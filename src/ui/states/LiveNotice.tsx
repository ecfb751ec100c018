import type { ComponentProps } from 'react'
import { LiveRegion } from '../a11y/LiveRegion'
import { useInSight } from '../layer'
import { Notice } from './Notice'

/** A notice that comes and goes, and is read out when it comes. */
export function LiveNotice({
  tone = 'danger',
  text,
  testID,
}: Partial<Omit<ComponentProps<typeof Notice>, 'text'>> & { text: string | null | undefined }) {
  return (
    // Screen readers hear only regions that stood there before. Empty, it takes no gap in a column.
    <LiveRegion ref={useInSight(text)} position={text ? 'relative' : 'absolute'}>
      {text && <Notice testID={testID} tone={tone} text={text} />}
    </LiveRegion>
  )
}
