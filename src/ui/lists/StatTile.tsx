import type { ReactNode } from 'react'
import type { Role } from 'react-native'
import { Box, Row, type StyleProps } from '../layer'
import { AppText } from '../text/AppText'
import { FittedText } from '../text/FittedText'
import { textStyles } from '../theme/tokens'
import { Card, type CardTone } from './Card'

/** The frame of a figure tile, which its placeholders copy. */
export const STAT_TILE_FRAME = {
  borderRadius: '$control',
  p: '$md',
  gap: '$xs',
} as const satisfies StyleProps

/** The card of one figure under its caption; tiles in one row are equally wide. */
export function StatTile({
  label,
  children,
  footer,
  tone = 'surface',
  flex = 1,
  testID,
  labelTestID,
  labelRole,
  labelAction,
  frame,
}: {
  label: string
  children: ReactNode
  footer?: ReactNode
  tone?: CardTone
  /** The share of the row's width. */
  flex?: number
  testID?: string
  labelTestID?: string
  labelRole?: Role
  /** A small control beside the caption. */
  labelAction?: ReactNode
  frame?: StyleProps
}) {
  // On a second line it would push the figure out of line with those of neighbouring tiles.
  const Caption = labelAction ? FittedText : AppText
  const caption = (
    <Caption
      testID={labelTestID}
      role={labelRole}
      size="$caption"
      color="$textSecondary"
      flexShrink={1}
    >
      {label}
    </Caption>
  )
  return (
    <Card
      testID={testID}
      tone={tone}
      flexGrow={flex}
      flexShrink={1}
      flexBasis={0}
      minWidth={0}
      {...STAT_TILE_FRAME}
      {...frame}
    >
      {labelAction && (
        <Row alignItems="center" justifyContent="space-between" gap="$sm">
          {caption}
          {/* As tall as the caption, so that figures of neighbouring tiles stay in line. */}
          <Box
            testID={testID && `${testID}-label-action`}
            height={textStyles.caption.lineHeight}
            justifyContent="center"
          >
            {labelAction}
          </Box>
        </Row>
      )}
      <Box accessible gap="$xs">
        {labelAction ? null : caption}
        {children}
      </Box>
      {footer}
    </Card>
  )
}
