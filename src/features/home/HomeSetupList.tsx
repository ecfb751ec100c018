import Check from 'lucide-react-native/icons/check'
import { useTranslation } from '@/i18n'
import { openNewAccount } from '@/shell/navigation/accounts'
import { openBudget } from '@/shell/navigation/budget'
import { openNewTransaction } from '@/shell/navigation/transactions'
import { AppText, Button, iconSize } from '@/ui'
import { Box, Row, useTheme } from '@/ui/layer'
import { RowsCard } from '@/ui/lists/LinkRow'
import type { SetupState } from './heroState'
import { type SetupStep, setupSteps } from './setupSteps'

const ACTIONS = {
  currency: null,
  account: openNewAccount,
  limit: openBudget,
  'first-expense': openNewTransaction,
} as const satisfies Record<SetupStep['key'], (() => void) | null>

/** The steps to the first daily figure, with a way to the next one. */
export function HomeSetupList({ steps }: { steps: SetupState }) {
  const { t } = useTranslation()
  return (
    <Box testID="home-setup">
      <RowsCard>
        {setupSteps(steps, t).map((step) => (
          <Step key={step.key} step={step} />
        ))}
      </RowsCard>
    </Box>
  )
}

function Step({ step: { key, place, title, done, current } }: { step: SetupStep }) {
  const { t } = useTranslation()
  const { onBrandFill } = useTheme()
  const action = current ? ACTIONS[key] : null
  return (
    <Row
      testID={`home-setup-${key}${done ? '-done' : ''}`}
      minHeight="$row"
      alignItems="center"
      gap="$md"
    >
      <Box
        width="$stepMark"
        height="$stepMark"
        alignItems="center"
        justifyContent="center"
        borderRadius="$pill"
        bg={done ? '$brand' : '$surfaceAlt'}
      >
        {done ? (
          <Check size={iconSize.md} color={onBrandFill} />
        ) : (
          <AppText size="$label">{String(place)}</AppText>
        )}
      </Box>
      <AppText flex={1} color={done || current ? '$color' : '$textSecondary'}>
        {title}
      </AppText>
      {action && (
        <Button testID={`home-setup-${key}-action`} density="compact" onPress={action}>
          {t('dashboard.setupAction')}
        </Button>
      )}
    </Row>
  )
}
