/*
 * Asks for confirmation, revokes one grant and calls `onDone` only when the result says that it's
 * done. Otherwise the card stays, with a text for the refusal if there is one.
 */
import { useTranslation } from '@/i18n'
import {
  loadMcpGrants,
  type RemoteActionResult,
  revokeMcpGrant,
  useRemoteAction,
  withSecondLook,
} from '@/services'
import { ConfirmCard } from '@/ui/lists/ConfirmCard'
import type { GrantRow } from './grantRow'

type Result = RemoteActionResult<never>

/**
 * The second argument can settle the outcome from the list itself: access counts as gone only if
 * the list has loaded and no longer holds this id. A failed load proves nothing and gives null.
 */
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
  const { busy, refusal, run } = useRemoteAction<Result>()

  async function submit(): Promise<void> {
    const result = await run(() => disconnect(grant.id))
    // `run` may come back without a result, hence the `?.`.
    if (result?.status === 'done') onDone()
  }

  return (
    <ConfirmCard
      testID="connected-ai-revoke"
      title={t('mcp.grants.revokeTitle', { name: grant.title })}
      body={t('mcp.grants.revokeBody')}
      error={
        refusal &&
        t(refusal.status === 'offline' ? 'mcp.grants.actionOffline' : 'mcp.grants.actionFailed')
      }
      errorID="connected-ai-revoke-error"
      action={t('mcp.grants.revoke')}
      busy={busy}
      onConfirm={submit}
      onCancel={onCancel}
    />
  )
}
