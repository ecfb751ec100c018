import type { ReactNode } from 'react'
import { Box, type SizeToken, type SpaceToken, type TextStyleToken, textStyleOf } from '../layer'

type Width = number | `${number}%`

/** A placeholder as tall as a line of the text that it stands for. */
export function SkeletonText({
  size,
  width = '60%',
  testID,
}: {
  size: TextStyleToken
  width?: Width
  testID?: string
}) {
  return (
    <Box
      testID={testID}
      height={textStyleOf(size).lineHeight}
      width={width}
      justifyContent="center"
    >
      <Box height="70%" borderRadius="$chip" bg="$surfaceAlt" />
    </Box>
  )
}

/** A placeholder for a control or a field. */
export function SkeletonControl({
  height,
  width = '40%',
}: {
  height: SizeToken | number
  width?: Width
}) {
  return <Box height={height} width={width} borderRadius="$chip" bg="$surfaceAlt" />
}

/** A column of placeholders. */
export function SkeletonBlock({
  children,
  gap = '$lg',
  testID,
}: {
  children: ReactNode
  gap?: SpaceToken | number
  testID?: string
}) {
  return (
    <Box testID={testID} gap={gap}>
      {children}
    </Box>
  )
}

const BAR_HEIGHT = 20

/** The placeholder of a screen that has no shape of its own to show. */
export function Skeleton({ testID }: { testID?: string }) {
  return (
    <Box testID={testID} alignSelf="stretch" gap="$sm">
      <SkeletonControl height={BAR_HEIGHT} width="100%" />
      <SkeletonControl height={BAR_HEIGHT} width="70%" />
      <SkeletonControl height={BAR_HEIGHT} width="45%" />
    </Box>
  )
}
