import ChevronLeft from 'lucide-react-native/icons/chevron-left'
import ChevronRight from 'lucide-react-native/icons/chevron-right'
import { useTranslation } from '@/i18n'
import { LiveRegion } from '../a11y/LiveRegion'
import { pressA11y } from '../a11y/pressA11y'
import { SegmentedControl } from '../controls/SegmentedControl'
import { Box, Press, Row, useTheme } from '../layer'
import { AppText } from '../text/AppText'
import { iconSize } from '../theme/tokens'
import type { Glyph } from './categoryIcons'

interface PeriodPickerProps<Kind extends string> {
  /** The test ids of the parts begin with it. */
  id: string
  kinds: readonly { readonly value: Kind; readonly label: string }[]
  kind: Kind
  /** What the chosen period is called. */
  label: string
  onKind: (kind: Kind) => unknown
  onPrev: () => unknown
  /** Absent at the last period there is. */
  onNext?: (() => unknown) | undefined
  /** Everything small and on one line, for the toolbar of the wide layout. */
  inline?: boolean
}

/** Chooses a span of time: how long it is, and the one before or after. */
export function PeriodPicker<Kind extends string>({
  id,
  kinds,
  kind,
  label,
  onKind,
  onPrev,
  onNext,
  inline = false,
}: PeriodPickerProps<Kind>) {
  const { t } = useTranslation()
  const Container = inline ? Row : Box
  return (
    <Container gap={inline ? '$lg' : '$sm'} alignItems={inline ? 'center' : 'stretch'}>
      <Box>
        <SegmentedControl
          items={kinds.map((item) => ({ ...item, testID: `${id}-kind-${item.value}` }))}
          value={kind}
          onChange={onKind}
          compact={inline}
          dense={inline}
        />
      </Box>
      <Row testID={`${id}-nav`} alignItems="center" gap="$xs">
        <Arrow
          testID={`${id}-prev`}
          icon={ChevronLeft}
          label={t('tx.summary.prev')}
          onPress={onPrev}
          compact={inline}
        />
        <LiveRegion flexGrow={inline ? 0 : 1} flexShrink={1} alignItems="center">
          <AppText
            testID={`${id}-label`}
            size={inline ? '$label' : '$body'}
            textAlign="center"
            numberOfLines={inline ? 1 : undefined}
          >
            {label}
          </AppText>
        </LiveRegion>
        <Arrow
          testID={`${id}-next`}
          icon={ChevronRight}
          label={t('tx.summary.next')}
          onPress={onNext}
          compact={inline}
        />
      </Row>
    </Container>
  )
}

const nothing = () => {}

function Arrow({
  testID,
  icon: Icon,
  label,
  onPress,
  compact,
}: {
  testID: string
  icon: Glyph
  label: string
  onPress: (() => unknown) | undefined
  compact: boolean
}) {
  const { color } = useTheme()
  const size = compact ? '$chip' : '$touch'
  const disabled = onPress === undefined
  return (
    <Press
      testID={testID}
      width={size}
      height={size}
      flexShrink={0}
      borderRadius="$pill"
      alignItems="center"
      justifyContent="center"
      opacity={disabled ? 0.4 : 1}
      pressStyle={{ opacity: 0.6 }}
      disabled={disabled}
      onPress={onPress ?? nothing}
      {...pressA11y(onPress ?? nothing, 'button', { label, disabled })}
    >
      <Icon size={iconSize.md} color={color} />
    </Press>
  )
}
