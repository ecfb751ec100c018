import Check from 'lucide-react-native/icons/check'
import TriangleAlert from 'lucide-react-native/icons/triangle-alert'
import X from 'lucide-react-native/icons/x'
import type { ReactNode } from 'react'
import type { SpendVerdict } from '@/core'
import { AppText, iconSize } from '@/ui'
import { Box, type ColorToken, Row, type StyleProps, useTheme } from '@/ui/layer'

const VERDICT_ICONS = { YES: Check, YES_BUT: TriangleAlert, NO: X } as const

const COLORS = {
  YES: { fill: '$successFill', ink: 'onSuccessFill' },
  YES_BUT: { fill: '$warningFill', ink: 'onWarningFill' },
  NO: { fill: '$dangerFill', ink: 'onDangerFill' },
} as const

/** The colour of everything that is written on a verdict's background. */
export const verdictInk = (verdict: SpendVerdict): ColorToken => `$${COLORS[verdict].ink}`

/** The frame of the compact form, which its placeholder copies. */
export const VERDICT_COMPACT_FRAME = {
  borderRadius: '$control',
  px: '$md',
  py: '$sm',
} as const satisfies StyleProps

/** How a verdict looks everywhere; the money left after the purchase goes inside. */
export function VerdictCard({
  verdict,
  label,
  children,
  testID,
  compact = false,
}: {
  verdict: SpendVerdict
  label: string
  children?: ReactNode
  testID?: string
  compact?: boolean
}) {
  const theme = useTheme()
  const { fill, ink } = COLORS[verdict]
  const Icon = VERDICT_ICONS[verdict]

  const icon = (
    <Box testID={testID && `${testID}-icon-${verdict}`}>
      <Icon size={compact ? iconSize.md : iconSize.nav} color={theme[ink]} />
    </Box>
  )
  const text = (
    <AppText
      testID={testID && `${testID}-label`}
      size={compact ? '$label' : '$titleM'}
      color={verdictInk(verdict)}
    >
      {label}
    </AppText>
  )
  if (compact) {
    return (
      <Row
        testID={testID}
        {...VERDICT_COMPACT_FRAME}
        bg={fill}
        flexWrap="wrap"
        alignItems="center"
        columnGap="$sm"
      >
        <Row alignItems="center" gap="$sm">
          {icon}
          {text}
        </Row>
        {children}
      </Row>
    )
  }
  return (
    <Row testID={testID} bg={fill} borderRadius="$card" p="$lg" gap="$md" alignItems="center">
      {icon}
      <Box flex={1} gap="$xs">
        {text}
        {children}
      </Box>
    </Row>
  )
}
