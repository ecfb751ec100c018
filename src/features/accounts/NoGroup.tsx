import { useEffect, useState } from 'react'
import type { Scope } from '@/data/scope/scope'
import { ensureSpaceDictionary } from '@/data/spaces/openSpace'
import { type PlainMessageKey, useTranslation } from '@/i18n'
import { useCloseScreen } from '@/shell/navigation/useCloseScreen'
import { AppText, Button, Card } from '@/ui'
import { Box } from '@/ui/layer'

/** How it stands with the group that an account needs. */
type Preparation = 'personal' | 'preparing' | 'seeded' | 'blocked' | 'failed'

const BODY = {
  personal: 'accounts.unavailableBody',
  preparing: 'accounts.spacePreparing',
  seeded: 'accounts.spacePreparing',
  blocked: 'accounts.spaceGroupDeleted',
  failed: 'accounts.spacePrepareFailed',
} as const satisfies Record<Preparation, PlainMessageKey>

/** Stands in for the form while the scope has no account group; a shared budget gets its first. */
export function NoGroup({ scope }: { scope: Scope }) {
  const { t } = useTranslation()
  const close = useCloseScreen()
  const preparation = usePreparation(scope)
  return (
    <Box flex={1} bg="$background" justifyContent="center" p="$lg" gap="$lg">
      <Card gap="$sm">
        <AppText size="$titleS">{t('accounts.unavailableTitle')}</AppText>
        <AppText testID={`account-no-group-${preparation}`} color="$textSecondary">
          {t(BODY[preparation])}
        </AppText>
      </Card>
      <Button variant="tonal" onPress={close}>
        {t('common.cancel')}
      </Button>
    </Box>
  )
}

function usePreparation(scope: Scope): Preparation {
  const spaceId = scope.kind === 'space' ? scope.spaceId : null
  const [outcome, setOutcome] = useState<{ spaceId: string; is: Preparation } | null>(null)
  useEffect(() => {
    if (spaceId === null) return
    let wanted = true
    const tell = (is: Preparation) => {
      if (wanted) setOutcome({ spaceId, is })
    }
    ensureSpaceDictionary(spaceId).then(
      // Where there was a group before, somebody has deleted it.
      (seeded) => tell(seeded ? 'seeded' : 'blocked'),
      () => tell('failed'),
    )
    return () => {
      wanted = false
    }
  }, [spaceId])
  if (spaceId === null) return 'personal'
  return outcome?.spaceId === spaceId ? outcome.is : 'preparing'
}
