import CircleQuestionMark from 'lucide-react-native/icons/circle-question-mark'
import { type ReactNode, useState } from 'react'
import { useTranslation } from '@/i18n'
import { LiveRegion } from '../a11y/LiveRegion'
import { pressA11y } from '../a11y/pressA11y'
import { Box, Press, Row, useTheme } from '../layer'
import { AppText } from '../text/AppText'
import { controlSize, iconSize } from '../theme/tokens'

/** How far the touch area of a hint reaches beyond its mark. */
const SLOP = (controlSize.key - controlSize.infoHint) / 2

/** A title with a question mark behind it that opens an explanation below. */
export function InfoHint({
  children,
  text,
  testID,
}: {
  children: ReactNode
  text: string
  testID: string
}) {
  const { t } = useTranslation()
  const { textSecondary } = useTheme()
  const [open, setOpen] = useState(false)
  const toggle = () => setOpen((before) => !before)
  return (
    <Box flex={1} testID={testID}>
      <Row alignItems="center" gap="$xs">
        {children}
        <Press
          testID={`${testID}-button`}
          width="$infoHint"
          height="$infoHint"
          borderRadius="$pill"
          alignItems="center"
          justifyContent="center"
          hitSlop={SLOP}
          onPress={toggle}
          {...pressA11y(toggle, 'button', { label: t('common.whatIsThis') })}
          aria-expanded={open}
        >
          <CircleQuestionMark size={iconSize.md} color={textSecondary} />
        </Press>
      </Row>
      <LiveRegion>
        {open && (
          <Box
            testID={`${testID}-card`}
            marginTop="$xs"
            p="$md"
            borderRadius="$control"
            bg="$surfaceAlt"
          >
            <AppText size="$bodyS" color="$textSecondary">
              {text}
            </AppText>
          </Box>
        )}
      </LiveRegion>
    </Box>
  )
}
