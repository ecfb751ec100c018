/*
 * Makes a personal key from a name, a write switch and a proof of identity, and shows its secret
 * afterwards. ProofForm starts `submit`, which runs createKey through useRemoteAction; a finished
 * key goes up to the parent, and a refusal becomes a notice under the form. The parent holds the
 * name and decides when NewKey takes the form's place.
 */
import { useState } from 'react'
import { MCP_KEY_NAME_MAX_LENGTH, type McpGrantView } from '@/core'
import { useTranslation } from '@/i18n'
import {
  createMcpKey,
  type KeyRefusal,
  loadMcpGrants,
  type ProofRefusal,
  type ReauthProof,
  useRemoteAction,
  withSecondLook,
} from '@/services'
import { AppText, Button, Card, Field, Notice } from '@/ui'
import { Switch } from '@/ui/controls/Switch'
import { LiveNotice } from '@/ui/states/LiveNotice'
import { ProofForm } from '../identity/ProofForm'
import { proofNotice } from '../identity/proof'
import { Copyable } from './Copyable'
import { keyCommand } from './connector'

/** "lost": there is a new key, but nobody has seen it. "unclear": nobody can tell whether there is. */
type Refusal = KeyRefusal | { status: 'lost' | 'unclear' }
/**
 * What the service call itself can return, widened by the two outcomes that only createKey adds.
 */
type Result = Awaited<ReturnType<typeof createMcpKey>> | Refusal

/**
 * Doubles as the list of statuses that concern the key: isAboutProof takes a status without an
 * entry here for one about the proof.
 */
const KEY_REFUSALS = {
  'not-allowed': 'mcp.keys.notAllowed',
  'key-limit': 'mcp.keys.limit',
  unavailable: 'mcp.keys.unavailable',
  offline: 'mcp.keys.offline',
  failed: 'mcp.keys.failed',
  lost: 'mcp.keys.lost',
  unclear: 'auth.errors.network',
} as const

/**
 * Decides by exclusion: "offline" has an entry above and gives false, while a status without one
 * gives true and narrows the type for proofNotice.
 */
const isAboutProof = (refusal: Refusal): refusal is ProofRefusal =>
  !(refusal.status in KEY_REFUSALS)

/** Makes the key; `known` tells a new one from those that there were before. */
const createKey = (
  name: string,
  write: boolean,
  proof: ReauthProof,
  known: readonly McpGrantView[],
): Promise<Result> =>
  withSecondLook<Result>(createMcpKey(name, write, proof), async () => {
    // Without a list nobody can tell, hence "unclear". A grant of this name counts as the lost key
    // only if its id wasn't known before: with id 1 known as "Laptop" and ids 1 and 2 now both
    // called that, 2 is the new one. If there is none, null adds nothing to the first result.
    const found = await loadMcpGrants()
    if (found.status !== 'ready') return { status: 'unclear' }
    const isNew = (grant: McpGrantView) => !known.some(({ id }) => id === grant.id)
    const isThere = found.data.some((grant) => grant.name === name && isNew(grant))
    return isThere ? { status: 'lost' } : null
  })

/** Makes a personal key, once the user has named it and proved who they are. */
export function KeyCreation({
  known,
  name,
  onRename,
  onCreated,
  onInDoubt,
  onCancel,
}: {
  /** What there was before. */
  known: readonly McpGrantView[]
  /**
   * As typed, spaces included; it's trimmed only for the check and for sending.
   */
  name: string
  onRename: (name: string) => void
  onCreated: (key: string) => void
  /** There may be a new key that nobody has seen. */
  onInDoubt: () => void
  onCancel: () => void
}) {
  const { t } = useTranslation()
  // Off on each mount. Unlike the name it isn't kept by the parent, so write access has to be
  // chosen again after a cancel.
  const [write, setWrite] = useState(false)
  const { busy, refusal, run, forget } = useRemoteAction<Result>()
  // ProofForm hears only of refusals that concern the proof; the notice has words for both kinds.
  const proofRefusal = refusal && isAboutProof(refusal) ? refusal : null
  const notice =
    refusal && (isAboutProof(refusal) ? proofNotice(refusal, t) : t(KEY_REFUSALS[refusal.status]))

  async function submit(proof: ReauthProof): Promise<void> {
    // Trimmed before both uses: " Laptop " is sent as "Laptop", and the second look searches for
    // that same string.
    const result = await run(() => createKey(name.trim(), write, proof, known))
    if (result?.status === 'done') onCreated(result.key.key)
    // The form stays open with its notice, while the parent gets the chance to load the list
    // again.
    if (result?.status === 'lost' || result?.status === 'unclear') onInDoubt()
  }

  return (
    <Card testID="connected-ai-key-create" gap="$lg">
      <AppText size="$titleS" role="heading" aria-level={2}>
        {t('mcp.keys.createTitle')}
      </AppText>
      <AppText color="$textSecondary">{t('mcp.keys.createBody')}</AppText>
      <Field
        testID="connected-ai-key-name"
        label={t('mcp.keys.name')}
        maxLength={MCP_KEY_NAME_MAX_LENGTH}
        autoComplete="off"
        autoCorrect={false}
        autoFocus
        disabled={busy}
        value={name}
        onChangeText={(text) => {
          // A refusal belongs to the attempt before, so a changed name drops it, as an edit of the
          // proof does.
          onRename(text)
          forget()
        }}
      />
      <Switch
        testID="connected-ai-key-write"
        label={t('mcp.consent.writeLabel')}
        hint={t('mcp.consent.writeHint')}
        value={write}
        onChange={setWrite}
      />
      <ProofForm
        testID="connected-ai-key-proof"
        submitLabel={t('mcp.keys.createAction')}
        busy={busy}
        blocked={name.trim() === ''}
        refusal={proofRefusal}
        onProof={submit}
        onEdit={forget}
      />
      <LiveNotice
        testID="connected-ai-key-error"
        tone={refusal?.status === 'not-allowed' ? 'neutral' : 'danger'}
        text={notice}
      />
      <Button testID="connected-ai-key-cancel" variant="text" disabled={busy} onPress={onCancel}>
        {t('common.cancel')}
      </Button>
    </Card>
  )
}

/** Shows a new key, this once. */
export function NewKey({ secret, onDone }: { secret: string; onDone: () => void }) {
  // The secret shows twice, alone and inside the finished command, so each can be taken with one
  // press. Nothing here stores it: it's gone from the screen once the parent takes this card away.
  const { t } = useTranslation()
  return (
    <Card testID="connected-ai-key-shown" gap="$lg">
      <AppText size="$titleS" role="heading" aria-level={2}>
        {t('mcp.keys.shownTitle')}
      </AppText>
      <Notice testID="connected-ai-key-once" tone="warning" text={t('mcp.keys.shownOnce')} />
      <Copyable testID="connected-ai-key" text={secret} />
      <AppText>{t('mcp.keys.commandHint')}</AppText>
      <Copyable testID="connected-ai-key-command" text={keyCommand(secret)} />
      <AppText color="$textSecondary">{t('mcp.keys.projectHint')}</AppText>
      <Button testID="connected-ai-key-done" onPress={onDone}>
        {t('mcp.keys.done')}
      </Button>
    </Card>
  )
}
