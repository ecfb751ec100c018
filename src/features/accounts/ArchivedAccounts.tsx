import { useState } from 'react'
import { unarchiveAccount } from '@/data/access/accountArchive'
import type { AccountWithBalance } from '@/data/money/balances'
import { useTranslation } from '@/i18n'
import { openAccount } from '@/shell/navigation/accounts'
import { AppText, Button, ListRow, Money } from '@/ui'
import { pressA11y } from '@/ui/a11y/pressA11y'
import { Box, Press, Row } from '@/ui/layer'
import { LiveNotice } from '@/ui/states/LiveNotice'

/** The archived accounts below the list of the others, folded away until wanted. */
export function ArchivedAccounts({ rows }: { rows: readonly AccountWithBalance[] }) {
  const { t } = useTranslation()
  const [expanded, setExpanded] = useState(false)
  const [failed, setFailed] = useState(false)
  if (rows.length === 0) return null

  const count = rows.length
  const toggle = () => setExpanded(!expanded)
  const title = t('accounts.archiveSection', { count })
  const restore = async (id: string) => {
    setFailed(false)
    await unarchiveAccount(id).catch(() => setFailed(true))
  }
  return (
    <Box testID="archived-accounts">
      <Press
        testID="archived-accounts-toggle"
        minHeight="$touch"
        justifyContent="center"
        pressStyle={{ opacity: 0.6 }}
        onPress={toggle}
        {...pressA11y(toggle, 'button', {
          // Voice control looks for the words that it sees.
          label: `${title}. ${t('accounts.archiveSectionA11y', { count })}`,
        })}
        aria-expanded={expanded}
      >
        <AppText size="$label" color="$textSecondary">
          {title}
        </AppText>
      </Press>
      {expanded &&
        rows.map(({ account: { id, name, type, currency }, balance }) => (
          <Row key={id} alignItems="center" gap="$sm">
            <Box flex={1}>
              <ListRow
                testID={`archived-account-${id}`}
                title={name}
                onPress={() => openAccount(id)}
              >
                <Row flexWrap="wrap" justifyContent="space-between" columnGap="$sm">
                  <AppText size="$bodyS" color="$textSecondary">
                    {t(`accounts.type.${type}`)}
                  </AppText>
                  <Money amount={balance} currency={currency} />
                </Row>
              </ListRow>
            </Box>
            <Button
              testID={`archived-restore-${id}`}
              variant="text"
              px="$sm"
              aria-label={t('accounts.unarchiveA11y', { name })}
              onPress={() => restore(id)}
            >
              {t('accounts.unarchiveShort')}
            </Button>
          </Row>
        ))}
      <LiveNotice
        testID="archived-accounts-error"
        text={failed ? t('accounts.archiveFailed') : null}
      />
    </Box>
  )
}
