import CircleAlert from 'lucide-react-native/icons/circle-alert'
import Lock from 'lucide-react-native/icons/lock'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import type { ClosedSpace } from '@/data/spaces/openSpace'
import { useTranslation } from '@/i18n'
import { Button } from '../controls/Button'
import { Box, Row, useTheme } from '../layer'
import { Card } from '../lists/Card'
import { Tile } from '../lists/Tile'
import { DockSpacer, ScreenScroll } from '../page/scroll'
import { AppText } from '../text/AppText'
import { iconSize } from '../theme/tokens'
import { useWideWeb } from '../theme/useWideWeb'
import { switchScope } from './switchScope'

function UnsentWarning() {
  const { t } = useTranslation()
  const { onDangerFill } = useTheme()
  return (
    <Row
      testID="space-closed-unsent"
      bg="$dangerFill"
      borderRadius="$card"
      p="$md"
      gap="$sm"
      alignItems="center"
    >
      <CircleAlert size={iconSize.md} color={onDangerFill} />
      <AppText size="$bodyS" color="$onDangerFill" flex={1}>
        {t('space.closedUnsent')}
      </AppText>
    </Row>
  )
}

/** Takes a screen's place once the user has lost access to the shared budget it showed. */
export function ClosedSpaceNotice({
  closed,
  onPersonal,
}: {
  closed: ClosedSpace
  /** Leads to the personal budget from a screen that has nothing to show of it. */
  onPersonal?: () => void
}) {
  const { t } = useTranslation()
  const wide = useWideWeb()
  return (
    <ScreenScroll bg="$background">
      <Box p="$lg">
        <Card testID="space-closed" gap="$md">
          <Tile icon={Lock} />
          <AppText size="$titleM" family="$heading" role="heading">
            {t('space.closedTitle')}
          </AppText>
          <AppText color="$textSecondary">
            {closed.name
              ? t('space.closedBody', { space: closed.name })
              : t('space.closedBodyNoName')}
          </AppText>
          <AppText testID="space-closed-deleted-hint" size="$bodyS" color="$textSecondary">
            {t('deletion.closedDeletedHint')}
          </AppText>
          {closed.unsent && <UnsentWarning />}
          <Button
            testID="space-closed-to-personal"
            alignSelf={wide ? 'flex-start' : undefined}
            onPress={() => {
              onPersonal?.()
              return switchScope(PERSONAL_SCOPE)
            }}
          >
            {t('space.toPersonal')}
          </Button>
        </Card>
      </Box>
      <DockSpacer />
    </ScreenScroll>
  )
}
