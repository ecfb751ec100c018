import CircleAlert from 'lucide-react-native/icons/circle-alert'
import { Row, useTheme } from '../layer'
import { AppText } from '../text/AppText'
import { iconSize, type ThemeColors } from '../theme/tokens'

type NoticeTone = 'warning' | 'danger' | 'neutral'

const TONES = {
  warning: { fill: '$warningFill', ink: 'onWarningFill' },
  danger: { fill: '$dangerFill', ink: 'onDangerFill' },
  neutral: { fill: '$surfaceAlt', ink: 'color' },
} as const satisfies Record<NoticeTone, { fill: string; ink: keyof ThemeColors }>

/** A coloured strip with a warning, an error or a remark. */
export function Notice({
  tone,
  text,
  testID,
}: {
  tone: NoticeTone
  text: string
  testID?: string | undefined
}) {
  const theme = useTheme()
  const { fill, ink } = TONES[tone]
  return (
    <Row
      testID={testID}
      bg={fill}
      borderRadius="$control"
      px="$md"
      py="$sm"
      gap="$sm"
      alignItems="center"
    >
      <CircleAlert size={iconSize.md} color={theme[ink]} />
      <AppText size="$bodyS" color={`$${ink}`} flex={1}>
        {text}
      </AppText>
    </Row>
  )
}
