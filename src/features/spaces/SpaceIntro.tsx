import Plus from 'lucide-react-native/icons/plus'
import { useTranslation } from '@/i18n'
import { isAuthenticated } from '@/services'
import { openRegister } from '@/shell/navigation/auth'
import { closeSpace, openCreateSpace, openJoinSpace } from '@/shell/navigation/space'
import { overlayHeaderShown } from '@/shell/pages/overlays'
import { AppText, Button, Card, ScreenHeader } from '@/ui'
import { A11Y_HIDDEN } from '@/ui/a11y/a11y'
import { Buttons } from '@/ui/controls/Buttons'
import { Box, Row, useTheme } from '@/ui/layer'
import { STAT_TILE_FRAME } from '@/ui/lists/StatTile'
import { useSyncRefreshControl } from '@/ui/page/useSyncRefreshControl'
import { borderWidth, iconSize } from '@/ui/theme/tokens'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { ActionsBelow } from './ActionsBelow'

const STEPS = ['space.start.step1', 'space.start.step2', 'space.start.step3'] as const

/** Shared budgets live with the service; whoever has no account yet comes back here with one. */
const withAccount = (openForm: () => void) => () =>
  isAuthenticated() ? openForm() : openRegister()

/** Tells what a shared budget is, and leads into one. */
export function SpaceIntro() {
  const { t } = useTranslation()
  const wide = useWideWeb()
  return (
    <Box testID="space-none" flex={1} bg="$background" paddingTop="$lg">
      <ActionsBelow
        refreshControl={useSyncRefreshControl()}
        actions={
          <Buttons>
            <Button testID="space-open-create" onPress={withAccount(openCreateSpace)}>
              {t('space.create')}
            </Button>
            <Button testID="space-open-join" variant="tonal" onPress={withAccount(openJoinSpace)}>
              {t('space.join')}
            </Button>
          </Buttons>
        }
      >
        <ScreenHeader
          testID="space-header"
          title={t('space.entry')}
          onBack={overlayHeaderShown ? undefined : closeSpace}
        />
        <Card
          testID="space-none-hero"
          tone="hero"
          gap="$md"
          alignItems="flex-start"
          {...(wide && STAT_TILE_FRAME)}
        >
          <Pair you={t('space.start.you')} />
          <AppText size={wide ? '$titleM' : '$titleL'} family="$heading" role="heading">
            {t('space.start.heroTitle')}
          </AppText>
          <AppText color="$textSecondary">{t('space.noneBody')}</AppText>
        </Card>
        <Card gap="$lg">
          {STEPS.map((step, index) => (
            <Row key={step} alignItems="center" gap="$md">
              <Mark>{String(index + 1)}</Mark>
              <AppText flex={1}>{t(step)}</AppText>
            </Row>
          ))}
        </Card>
      </ActionsBelow>
    </Box>
  )
}

function Mark({ children }: { children: string }) {
  return (
    <Box
      width="$stepMark"
      height="$stepMark"
      borderRadius="$pill"
      bg="$brandTint"
      alignItems="center"
      justifyContent="center"
    >
      <AppText size="$label">{children}</AppText>
    </Box>
  )
}

const AVATAR = {
  width: '$avatar',
  height: '$avatar',
  borderRadius: '$pill',
  alignItems: 'center',
  justifyContent: 'center',
} as const

/** The user, and the place beside them that is still free. */
function Pair({ you }: { you: string }) {
  const { background } = useTheme()
  return (
    <Row {...A11Y_HIDDEN}>
      <Box {...AVATAR} bg="$brand">
        <AppText size="$label" color="$onBrandFill">
          {you}
        </AppText>
      </Box>
      <Box
        {...AVATAR}
        bg="$textSecondary"
        marginLeft={-4}
        borderWidth={borderWidth.avatarRing}
        borderColor="$background"
      >
        <Plus size={iconSize.md} color={background} />
      </Box>
    </Row>
  )
}
