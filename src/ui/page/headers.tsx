import ChevronLeft from 'lucide-react-native/icons/chevron-left'
import type { ReactNode } from 'react'
import type { Insets } from 'react-native'
import { useTranslation } from '@/i18n'
import { pressA11y } from '../a11y/pressA11y'
import { Box, Press, Row, type TxtProps, useTheme } from '../layer'
import { AppText } from '../text/AppText'
import { iconSize } from '../theme/tokens'
import { useWideWeb } from '../theme/useWideWeb'
import { webStyle } from '../theme/webStyle'
import { WIDE_GUTTER } from '../theme/wide'
import { useEscapeLayer } from './escapeLayer'

/** A text action in a header; where a header draws an icon, the label is only read out. */
export interface HeaderAction {
  readonly label: string
  readonly onPress: () => unknown
  readonly testID: string
}

interface RoundButtonProps {
  onPress: () => unknown
  label: string
  testID?: string | undefined
  children: ReactNode
}

/** The round button at either end of a header. */
function RoundButton({ onPress, label, testID, children }: RoundButtonProps) {
  const size = useWideWeb() ? '$webControl' : '$chip'
  return (
    <Press
      testID={testID}
      width={size}
      height={size}
      borderRadius="$pill"
      bg="$surfaceAlt"
      alignItems="center"
      justifyContent="center"
      pressStyle={{ opacity: 0.85 }}
      hitSlop={4}
      onPress={onPress}
      {...pressA11y(onPress, 'button', { label })}
    >
      {children}
    </Press>
  )
}

/** The round back button of a header. */
export function ScreenHeaderBack({
  onPress,
  label,
  testID,
}: Omit<RoundButtonProps, 'label' | 'children'> & { label?: string | undefined }) {
  const { t } = useTranslation()
  const { color } = useTheme()
  return (
    <RoundButton onPress={onPress} label={label ?? t('common.back')} testID={testID}>
      <ChevronLeft size={iconSize.md} color={color} />
    </RoundButton>
  )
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
  action?: HeaderAction & { readonly icon: ReactNode }
  trailing?: ReactNode
}) {
  useEscapeLayer(onBack ?? nothing, onBack !== undefined)
  return (
    <Row testID={testID} alignItems="center" gap="$md">
      {onBack && (
        <ScreenHeaderBack onPress={onBack} label={backLabel} testID={testID && `${testID}-back`} />
      )}
      <AppText size="$titleM" family="$heading" flex={1} role="heading" aria-level={1}>
        {title}
      </AppText>
      {trailing && (
        <Row testID={testID && `${testID}-controls`} alignItems="center" gap="$sm">
          {trailing}
        </Row>
      )}
      {action && (
        <RoundButton onPress={action.onPress} label={action.label} testID={action.testID}>
          {action.icon}
        </RoundButton>
      )}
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

/** The large title of a tab screen. */
export function TopBarTitle(props: TxtProps) {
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
        <TopBarTitle>{title}</TopBarTitle>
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
