import type { LucideIcon } from 'lucide-react-native'
import ChevronLeft from 'lucide-react-native/icons/chevron-left'
import type { ReactNode } from 'react'
import type { Insets } from 'react-native'
import { useTranslation } from '@/i18n'
import { pressA11y } from '../a11y/pressA11y'
import { RoundButton } from '../controls/RoundButton'
import { Box, Press, Row, type TxtProps } from '../layer'
import { AppText } from '../text/AppText'
import { useRowStacked } from '../theme/useRowStacked'
import { useWideWeb } from '../theme/useWideWeb'
import { webStyle } from '../theme/webStyle'
import { WIDE_GUTTER } from '../theme/wide'
import { useEscapeLayer } from './escapeLayer'

/** An action in a header; where it has an icon, the label is only read out. */
interface HeaderAction {
  readonly label: string
  readonly onPress: () => unknown
  readonly testID: string
}

const nothing = () => {}

/** The header row of pushed screens. */
export function ScreenHeader({
  title,
  onBack,
  backLabel,
  testID,
  action,
  trailing,
}: {
  title: string
  onBack?: (() => void) | undefined
  backLabel?: string
  testID?: string
  action?: HeaderAction & { readonly icon: LucideIcon }
  trailing?: ReactNode
}) {
  const { t } = useTranslation()
  const size = useWideWeb() ? '$webControl' : '$chip'
  // Buttons with names go below a title that has no room beside them; icons stay beside it.
  const largeText = useRowStacked()
  const wraps = largeText || Boolean(trailing)
  useEscapeLayer(onBack ?? nothing, onBack !== undefined)
  return (
    <Row testID={testID} alignItems="center" gap="$md" flexWrap={wraps ? 'wrap' : undefined}>
      {onBack && (
        <RoundButton
          icon={ChevronLeft}
          label={backLabel ?? t('common.back')}
          onPress={onBack}
          testID={testID && `${testID}-back`}
          size={size}
        />
      )}
      <AppText
        size="$titleM"
        family="$heading"
        role="heading"
        aria-level={1}
        {...(wraps
          ? { flexGrow: 1, flexShrink: 1, flexBasis: largeText ? '60%' : 'auto' }
          : { flex: 1 })}
      >
        {title}
      </AppText>
      {trailing && (
        <Row testID={testID && `${testID}-controls`} alignItems="center" gap="$sm">
          {trailing}
        </Row>
      )}
      {action && <RoundButton {...action} size={size} />}
    </Row>
  )
}

function TextAction({ action, slop }: { action: HeaderAction; slop: number | Insets }) {
  return (
    <Press
      testID={action.testID}
      pressStyle={{ opacity: 0.6 }}
      hitSlop={slop}
      onPress={action.onPress}
      {...pressA11y(action.onPress)}
    >
      <AppText size="$label" color="$brandText">
        {action.label}
      </AppText>
    </Press>
  )
}

/** The title of a section inside a screen, with an action or a total at its end. */
export function SectionHeader({
  title,
  action,
  total,
}: {
  title: string
  action?: HeaderAction | undefined
  total?: ReactNode
}) {
  return (
    <Row alignItems="center" justifyContent="space-between" gap="$md">
      <AppText size="$label" color="$textSecondary" flexShrink={1} role="heading" aria-level={2}>
        {title}
      </AppText>
      {action ? (
        <TextAction action={action} slop={{ top: 16, bottom: 16, left: 12, right: 12 }} />
      ) : (
        total
      )}
    </Row>
  )
}

/** The large title of a screen. */
export function PageTitle(props: TxtProps) {
  return (
    <AppText
      family="$heading"
      size="$titleL"
      flexShrink={1}
      role="heading"
      aria-level={1}
      {...props}
    />
  )
}

/** The header of tab screens. */
export function TopBar({
  title,
  action,
  trailing,
  wide = false,
}: {
  title: string
  action?: HeaderAction | undefined
  trailing?: ReactNode
  wide?: boolean
}) {
  const bar = (
    <Box
      bg="$background"
      px="$lg"
      paddingTop="$lg"
      paddingBottom="$md"
      {...(wide && { width: '100%', maxW: '$contentMax', alignSelf: 'center' })}
    >
      <Row alignItems="center" justifyContent="space-between" gap="$md">
        <PageTitle>{title}</PageTitle>
        {action && <TextAction action={action} slop={8} />}
        {trailing}
      </Row>
    </Box>
  )
  if (!wide) return bar
  return (
    <Box
      testID="topbar-wide-gutter"
      width="100%"
      style={[WIDE_GUTTER, webStyle({ overflowY: 'hidden' })]}
    >
      {bar}
    </Box>
  )
}
