import {
  Children,
  createContext,
  type ReactNode,
  type RefObject,
  useContext,
  useEffect,
  useRef,
} from 'react'
import { AccessibilityInfo } from 'react-native'
import { Box, type BoxProps } from '../layer'

/** Whether the region around a text stood there before it. */
const Region = createContext<RefObject<boolean> | null>(null)

/** iPhones know no live regions, so the texts that appear in one are said by the app itself. */
export function LiveRegion({ children, ...props }: BoxProps) {
  const stands = useRef(false)
  useEffect(() => {
    stands.current = true
  }, [])
  return (
    <Region value={stands}>
      <Box {...props}>{children}</Box>
    </Region>
  )
}

/** What changes with every key is said once, when the user pauses; else all of it would queue up. */
const PAUSE_MS = 500

/** Says the content of a text when it has appeared or changed in a live region. */
export function useAnnounced(content: ReactNode): void {
  const region = useContext(Region)
  const text = region && Children.toArray(content).filter(isPlain).join('')
  useEffect(() => {
    if (!text || !region?.current) return
    const say = () => AccessibilityInfo.announceForAccessibilityWithOptions(text, { queue: true })
    const timer = setTimeout(say, PAUSE_MS)
    return () => clearTimeout(timer)
  }, [text, region])
}

/** Texts within the text announce themselves. */
const isPlain = (part: ReactNode) => typeof part === 'string' || typeof part === 'number'
