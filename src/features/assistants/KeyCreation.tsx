import { useState } from 'react'
import { MCP_KEY_NAME_MAX_LENGTH } from '@/core'
import { useTranslation } from '@/i18n'
import {
  createMcpKey,
  type KeyRefusal,
  type ProofRefusal,
  type ReauthProof,
  useRemoteAction,
} from '@/services'
import { AppText, Button, Card, Field, Notice } from '@/ui'
import { Switch } from '@/ui/controls/Switch'
import { LiveNotice } from '@/ui/states/LiveNotice'
import { ProofForm } from '../identity/ProofForm'
import { proofNotice } from '../identity/proof'
import { Copyable } from './Copyable'
import { keyCommand } from './connector'

const KEY_REFUSALS = {
  'not-allowed': 'mcp.keys.notAllowed',
  'key-limit': 'mcp.keys.limit',
  unavailable: 'mcp.keys.unavailable',
  offline: 'mcp.keys.offline',
  failed: 'mcp.keys.failed',
} as const

const isAboutProof = (refusal: KeyRefusal): refusal is ProofRefusal =>
  !(refusal.status in KEY_REFUSALS)

/** Makes a personal key, once the user has named it and proved who they are. */
export function KeyCreation({
  name,
  onRename,
  onCreated,
  onInDoubt,
  onCancel,
}: {
  name: string
  onRename: (name: string) => void
  onCreated: (key: string) => void
  /** There may be a new key that nobody has seen. */
  onInDoubt: () => void
  onCancel: () => void
}) {
  const { t } = useTranslation()
  const [write, setWrite] = useState(false)
  const { busy, refusal, run, forget } = useRemoteAction<Awaited<ReturnType<typeof createMcpKey>>>()
  const proofRefusal = refusal && isAboutProof(refusal) ? refusal : null
  const notice =
    refusal && (isAboutProof(refusal) ? proofNotice(refusal, t) : t(KEY_REFUSALS[refusal.status]))

  async function create(proof: ReauthProof): Promise<void> {
    const result = await run(() => createMcpKey(name.trim(), write, proof))
    if (result?.status === 'done') onCreated(result.key.key)
    if (result?.status === 'offline' || result?.status === 'failed') onInDoubt()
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
        onProof={create}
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
