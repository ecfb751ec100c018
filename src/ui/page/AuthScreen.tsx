import ChevronLeft from 'lucide-react-native/icons/chevron-left'
import type { ReactNode } from 'react'
import { useTranslation } from '@/i18n'
import { RoundButton } from '../controls/RoundButton'
import { Box, Row, Scroll, type StyleProps } from '../layer'
import { AppText } from '../text/AppText'
import { useWideWeb } from '../theme/useWideWeb'
import { WebDense } from '../theme/wide'
import { useEscapeLayer } from './escapeLayer'
import { useFieldReveal } from './fieldReveal'
import { useKeyboardInset } from './keyboard'

/** In an empty window the page stands as a card of its own. */
const CARD = {
  marginVertical: '$xxxxl',
  borderRadius: '$sheet',
  overflow: 'hidden',
  bg: '$surface',
} as const satisfies StyleProps

/** The page frame of sign-in, of the gates before the app, and of pages that stand alone. */
export function AuthScreen({
  title,
  subtitle,
  onBack,
  testID,
  children,
}: {
  title: string
  subtitle?: string | undefined
  onBack?: (() => void) | undefined
  testID?: string
  children?: ReactNode
}) {
  const wide = useWideWeb()
  const inset = useKeyboardInset()
  const reveal = useFieldReveal(inset)

  return (
    <Box flex={1} testID={testID && `${testID}-keyboard`} style={{ paddingBottom: inset }}>
      <Scroll
        testID={testID && `${testID}-scroll`}
        bg="$background"
        contentContainerStyle={[
          { alignItems: 'center' },
          wide && { flexGrow: 1, justifyContent: 'center' },
        ]}
        {...reveal.scroll}
      >
        <Box ref={reveal.content} testID={testID} width="100%" maxW="$formMax" {...(wide && CARD)}>
          <AuthHeader title={title} subtitle={subtitle} onBack={onBack} />
          <WebDense on={false}>
            <Box p="$lg" gap="$lg">
              {children}
            </Box>
          </WebDense>
        </Box>
      </Scroll>
    </Box>
  )
}

/** The brand-coloured head of such a page. */
function AuthHeader({
  title,
  subtitle,
  onBack,
}: {
  title: string
  subtitle: string | undefined
  onBack: (() => void) | undefined
}) {
  return (
    <Box bg="$brand" px="$lg" paddingTop={onBack ? '$lg' : '$xxxl'} paddingBottom="$xxl" gap="$xs">
      {onBack && <BackButton onPress={onBack} />}
      <AppText family="$heading" size="$titleL" color="$onBrandFill" role="heading" aria-level={1}>
        {title}
      </AppText>
      {subtitle ? <AppText color="$onBrandFill">{subtitle}</AppText> : null}
    </Box>
  )
}

function BackButton({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation()
  useEscapeLayer(onPress, true)
  return (
    <Row marginBottom="$lg">
      <RoundButton
        testID="auth-back"
        icon={ChevronLeft}
        label={t('common.back')}
        onPress={onPress}
      />
    </Row>
  )
}
