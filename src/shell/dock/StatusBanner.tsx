import { AppText, LiveRegion } from '@/ui'
import { pressA11y } from '@/ui/a11y/pressA11y'
import { type ColorToken, Press } from '@/ui/layer'
import { config } from '@/ui/theme/kitConfig'
import { type ThemeColors, textStyles } from '@/ui/theme/tokens'

export type StatusTone = 'warning' | 'danger' | 'neutral'

export const STATUS_FILL = {
  warning: '$warningFill',
  danger: '$dangerFill',
  neutral: '$surfaceAlt',
} as const satisfies Record<StatusTone, ColorToken>

/** The theme's colour for what is drawn on each fill. */
export const STATUS_INK_ROLE = {
  warning: 'onWarningFill',
  danger: 'onDangerFill',
  neutral: 'textSecondary',
} as const satisfies Record<StatusTone, keyof ThemeColors>

/** The space above and below the texts; a second line that has yet to come leaves half of it to each. */
const MARGIN = config.tokens.space.sm
const MARGIN_WITH_ROOM = MARGIN + textStyles.caption.lineHeight / 2

export interface StatusBannerProps {
  tone: StatusTone
  /** Takes the banner's height and texts, but never the banner itself. */
  hidden: boolean
  title: string
  /** A second line; there is room for it while it is empty, unless `reserveDetail` is off. */
  detail?: string
  reserveDetail?: boolean
  /** A banner has an action all its life or never: a change would build it anew. */
  onPress?: () => unknown
  testID: string
  titleTestID?: string
  /** Screen readers announce every change of the banner. */
  live?: boolean
  /** Given, screen readers announce the title while this is true. */
  announce?: boolean
}

/**
 * One bar of the status dock. It stays in place with nothing in it while it has nothing to say:
 * screen readers announce only what changes in a region that they already know.
 */
export function StatusBanner({
  tone,
  hidden,
  title,
  detail,
  reserveDetail = true,
  onPress,
  testID,
  titleTestID,
  live = false,
  announce,
}: StatusBannerProps) {
  const ink = `$${STATUS_INK_ROLE[tone]}` as const
  const shownTitle = hidden ? '' : title
  const shownDetail = hidden ? '' : detail
  const roomForDetail = detail === '' && reserveDetail

  const banner = (
    <Press
      testID={testID}
      bg={hidden ? '$transparent' : STATUS_FILL[tone]}
      px="$lg"
      py={hidden ? 0 : roomForDetail ? MARGIN_WITH_ROOM : MARGIN}
      height={hidden ? 0 : 'auto'}
      overflow="hidden"
      onPress={onPress}
      disabled={hidden}
      pressStyle={{ opacity: 0.6 }}
      // The dock would cut off a ring around the bar.
      focusStyle={{ outlineColor: ink, outlineStyle: 'solid', outlineWidth: 2, outlineOffset: -2 }}
      {...pressA11y(hidden ? undefined : onPress)}
    >
      <Line testID={titleTestID} text={announce ? '' : shownTitle} ink={ink} />
      {announce !== undefined && (
        <LiveRegion testID={`${testID}-alert`} overflow="hidden">
          <Line text={announce ? shownTitle : ''} ink={ink} />
        </LiveRegion>
      )}
      {detail !== undefined && (
        <AppText
          testID={`${testID}-detail`}
          size="$caption"
          color={ink}
          textAlign="left"
          height={shownDetail ? 'auto' : 0}
        >
          {shownDetail}
        </AppText>
      )}
    </Press>
  )
  return live ? <LiveRegion>{banner}</LiveRegion> : banner
}

/** A line of the title, without height while it is empty. */
function Line({
  text,
  ink,
  testID,
}: {
  text: string
  ink: ColorToken
  testID?: string | undefined
}) {
  return (
    <AppText
      testID={testID}
      size="$label"
      color={ink}
      // Browsers centre the text of a button.
      textAlign="left"
      height={text === '' ? 0 : 'auto'}
    >
      {text}
    </AppText>
  )
}
