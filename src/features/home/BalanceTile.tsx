import { useTranslation } from '@/i18n'
import { AppText, Card, Money } from '@/ui'
import { Box } from '@/ui/layer'
import { STAT_TILE_FRAME } from '@/ui/lists/StatTile'
import { ExcludedRowsNote } from '@/ui/states/ExcludedRowsNote'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { accountsCountCaption, balanceTileLabelKey } from '../accounts/accountTexts'
import type { PersonalBalance } from './dashboardView'

/** What all of the user's own accounts hold, and what that leaves out. */
export function BalanceTile({
  balance: { total, currency, active, archived, exclusions, broken },
  hasSpace,
}: {
  balance: PersonalBalance
  hasSpace: boolean
}) {
  const { t } = useTranslation()
  const wide = useWideWeb()
  return (
    <Card testID="home-balance-tile" gap="$xs" {...(wide && { ...STAT_TILE_FRAME, flex: 1 })}>
      <Box testID="home-balance-summary" accessible gap="$xs">
        <AppText size={wide ? '$caption' : '$label'} color="$textSecondary">
          {t(balanceTileLabelKey(hasSpace))}
        </AppText>
        {total === null || currency === null ? (
          <AppText>{t('state.notComputed')}</AppText>
        ) : (
          <Money amount={total} currency={currency} size="$moneyL" fit />
        )}
        <AppText size="$bodyS" color="$textSecondary">
          {accountsCountCaption(active, archived, t)}
        </AppText>
      </Box>
      {currency !== null && exclusions.otherMainCount > 0 && (
        <AppText testID="total-excludes-epoch" size="$bodyS" color="$textSecondary">
          {t('dashboard.totalExcludesEpoch', { count: exclusions.otherMainCount })}
        </AppText>
      )}
      {currency !== null && exclusions.withoutInitialRate > 0 && (
        <AppText testID="total-excludes-accounts" size="$bodyS" color="$textSecondary">
          {t('dashboard.totalExcludesInitialBalances', { count: exclusions.withoutInitialRate })}
        </AppText>
      )}
      <ExcludedRowsNote count={broken} />
    </Card>
  )
}
