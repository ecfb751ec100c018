import X from 'lucide-react-native/icons/x'
import type { ReactNode } from 'react'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { useTranslation } from '@/i18n'
import { A11Y_HIDDEN } from '../a11y/a11y'
import { RoundButton } from '../controls/RoundButton'
import { Box, Row } from '../layer'
import { AppText } from '../text/AppText'
import { borderWidth } from '../theme/tokens'
import { useFloatShadow } from './shadow'

interface SurfaceProps {
  title?: string | undefined
  /** Adds a close button to the header. */
  onClose?: (() => void) | undefined
  children?: ReactNode
  testID?: string | undefined
  /** Keeps the content clear of the bottom safe area. */
  bottomInset?: boolean
  maxHeight?: number | undefined
  /** Hides title and close button from screen readers, where something else speaks for them. */
  headerA11yHidden?: boolean
  /** Centres the panel as a column instead of letting it fill the width. */
  column?: boolean
}

/** The panel of a sheet, for layers that place it themselves. */
export function SheetSurface({
  title,
  onClose,
  children,
  testID,
  bottomInset = true,
  maxHeight,
  headerA11yHidden = false,
  column = false,
}: SurfaceProps) {
  const { t } = useTranslation()
  const { bottom } = useSafeAreaInsets()
  const boxShadow = useFloatShadow('up')
  const part = (name: string) => testID && `${testID}-${name}`
  return (
    <Box
      testID={testID}
      bg="$surface"
      borderTopLeftRadius="$sheet"
      borderTopRightRadius="$sheet"
      {...(column && { width: '100%', maxW: '$formMax', alignSelf: 'center' })}
      style={{ boxShadow, maxHeight, paddingBottom: bottomInset ? bottom : 0 }}
    >
      <Box paddingTop="$sm" alignItems="center">
        <Box
          testID={part('handle')}
          width="$handleW"
          height="$handleH"
          borderRadius="$pill"
          bg="$hairline"
        />
      </Box>
      {(title !== undefined || onClose) && (
        <Row
          testID={part('header')}
          px="$lg"
          py="$md"
          gap="$md"
          alignItems="center"
          justifyContent="space-between"
          {...(headerA11yHidden && A11Y_HIDDEN)}
        >
          <AppText
            testID={part('title')}
            size="$titleM"
            family="$heading"
            flex={1}
            // Browsers would else push the button out of the window with a name in one long word.
            minWidth={0}
            role="heading"
          >
            {title}
          </AppText>
          {onClose && (
            <RoundButton
              icon={X}
              label={t('common.close')}
              onPress={onClose}
              testID={part('close') ?? 'sheet-close'}
              reachable={!headerA11yHidden}
            />
          )}
        </Row>
      )}
      {children}
    </Box>
  )
}

/** The buttons of a sheet, which stay in sight below a body that scrolls. */
export function SheetFooter({ children }: { children: ReactNode }) {
  return (
    <Box
      px="$lg"
      paddingTop="$md"
      paddingBottom="$lg"
      gap="$sm"
      borderTopWidth={borderWidth.hairline}
      borderTopColor="$hairline"
    >
      {children}
    </Box>
  )
}
