import { useState } from 'react'
import { useTranslation } from '@/i18n'
import { loadMcpGrants, type RemoteActionResult, revokeMcpGrant, withSecondLook } from '@/services'
import { AppText, Button, Card, LiveRegion, Notice } from '@/ui'
import { Buttons } from '@/ui/controls/Buttons'
import type { GrantRow } from './grantRow'

type Result = RemoteActionResult<never>

const disconnect = (id: string): Promise<Result> =>
  withSecondLook<Result>(revokeMcpGrant(id), async () => {
    const left = await loadMcpGrants()
    const isGone = left.status === 'ready' && !left.data.some((grant) => grant.id === id)
    return isGone ? { status: 'done' } : null
  })

/** Takes an assistant's access away once the user has confirmed it. */
export function Disconnect({
  grant,
  onDone,
  onCancel,
}: {
  grant: GrantRow
  onDone: () => void
  onCancel: () => void
}) {
  const { t } = useTranslation()
  const [busy, setBusy] = useState(false)
  const [failure, setFailure] = useState<'offline' | 'failed' | null>(null)

  async function submit(): Promise<void> {
    setBusy(true)
    setFailure(null)
    const { status } = await disconnect(grant.id)
    setBusy(false)
    if (status === 'done') onDone()
    else setFailure(status)
  }

  return (
    <Card testID="connected-ai-revoke" gap="$lg">
      <AppText size="$titleS" role="heading" aria-level={2}>
        {t('mcp.grants.revokeTitle', { name: grant.title })}
      </AppText>
      <AppText>{t('mcp.grants.revokeBody')}</AppText>
      <LiveRegion position={failure ? 'relative' : 'absolute'}>
        {failure && (
          <Notice
            testID="connected-ai-revoke-error"
            tone="danger"
            text={t(failure === 'offline' ? 'mcp.grants.actionOffline' : 'mcp.grants.actionFailed')}
          />
        )}
      </LiveRegion>
      <Buttons>
        <Button
          testID="connected-ai-revoke-submit"
          variant="danger"
          busy={busy}
          disabled={busy}
          onPress={submit}
        >
          {t('mcp.grants.revoke')}
        </Button>
        <Button
          testID="connected-ai-revoke-cancel"
          variant="text"
          disabled={busy}
          onPress={onCancel}
        >
          {t('common.cancel')}
        </Button>
      </Buttons>
    </Card>
  )
}
