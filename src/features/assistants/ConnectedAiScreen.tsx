/*
 * Shows which assistants and keys may use the budget, and leads to making a key or taking access
 * away. Assistants works as a small state machine: its mode decides which view is mounted, and the
 * views come back to the list through callbacks. The loaded grants live above the modes, so they
 * outlast a change of view and also tell KeyCreation what there was before. A created key, an
 * attempt in doubt and a finished disconnect each start a reload.
 */
import { type ReactNode, useState } from 'react'
import type { McpGrantView } from '@/core'
import { appNow, useTranslation } from '@/i18n'
import { loadMcpGrants, MCP_UI_ENABLED, useRemoteLoad } from '@/services'
import { closeConnectedAi } from '@/shell/navigation/connectedAi'
import { HomeRedirect } from '@/shell/pages/HomeRedirect'
import { AppText, Button, Card } from '@/ui'
import { Box } from '@/ui/layer'
import { ActionRow } from '@/ui/lists/ActionRow'
import { RowsCard } from '@/ui/lists/LinkRow'
import { PushedScreen } from '@/ui/page/PushedScreen'
import { ServiceLoad } from '@/ui/states/ServiceLoad'
import { OfOneUser } from '../identity/OfOneUser'
import { Copyable } from './Copyable'
import { CONNECTOR_URL, OAUTH_COMMAND } from './connector'
import { Disconnect } from './Disconnect'
import { type GrantRow, grantRow } from './grantRow'
import { KeyCreation, NewKey } from './KeyCreation'

/** Which AI assistants may use the budget, and how to connect another. */
function ConnectedAi() {
  const { t } = useTranslation()
  return (
    <PushedScreen
      testID="connected-ai"
      title={t('mcp.settings.title')}
      backLabel={t('mcp.settings.back')}
      onBack={closeConnectedAi}
    >
      <AppText color="$textSecondary">{t('mcp.settings.intro')}</AppText>
      <OfOneUser>
        <Assistants />
      </OfOneUser>
    </PushedScreen>
  )
}

/**
 * Settled once, as the module loads. With the flag off, ConnectedAi never mounts, and so this
 * screen loads no grants.
 */
export const ConnectedAiScreen = MCP_UI_ENABLED ? ConnectedAi : HomeRedirect

/** What the screen is about at the moment. */
type Mode =
  | { kind: 'list' }
  | { kind: 'create' }
  | { kind: 'created'; secret: string }
  | { kind: 'disconnect'; grant: GrantRow }

function Assistants() {
  const { t } = useTranslation()
  const { load, reload } = useRemoteLoad(loadMcpGrants)
  const [mode, setMode] = useState<Mode>({ kind: 'list' })
  // Held here and not in KeyCreation, which unmounts on cancel: a user who comes back to the form
  // finds the name as they left it.
  const [keyName, setKeyName] = useState('')
  const backToList = () => setMode({ kind: 'list' })

  // There is no default branch, so a new kind of Mode needs a case here, or the component would
  // return nothing for it.
  switch (mode.kind) {
    case 'create':
      return (
        <KeyCreation
          known={load.status === 'ready' ? load.data : []}
          name={keyName}
          onRename={setKeyName}
          onCreated={(secret) => {
            // From here on the secret is held in the mode, so leaving this view drops it from the
            // state. The name is cleared to let the next key start empty. Nothing waits for the
            // reload, and the key shows without regard to how that goes.
            setMode({ kind: 'created', secret })
            setKeyName('')
            void reload()
          }}
          onInDoubt={reload}
          onCancel={backToList}
        />
      )
    // No other mode carries the secret, so once the user is done there is no way back to this view
    // for the same key.
    case 'created':
      return <NewKey secret={mode.secret} onDone={backToList} />
    case 'disconnect':
      return (
        <Disconnect
          grant={mode.grant}
          onCancel={backToList}
          onDone={() => {
            // The list returns at once, and the reload runs behind it.
            backToList()
            void reload()
          }}
        />
      )
    // Only the grants depend on the load. The connector, the hint and the button stand outside
    // ServiceLoad, so they also show while the list is loading or after it has failed.
    case 'list':
      return (
        <>
          <Connector />
          <Section title={t('mcp.grants.title')}>
            <ServiceLoad name="connected-ai" texts="mcp.grants" load={load} onRetry={reload}>
              {(grants) => (
                <Grants
                  grants={grants}
                  onDisconnect={(grant) => setMode({ kind: 'disconnect', grant })}
                />
              )}
            </ServiceLoad>
            <AppText size="$bodyS" color="$textSecondary">
              {t('mcp.keys.hint')}
            </AppText>
            <Button
              testID="connected-ai-create-key"
              variant="tonal"
              onPress={() => setMode({ kind: 'create' })}
            >
              {t('mcp.keys.create')}
            </Button>
          </Section>
        </>
      )
  }
}

function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <Box gap="$lg">
      <AppText size="$titleS" role="heading" aria-level={2}>
        {title}
      </AppText>
      {children}
    </Box>
  )
}

/**
 * Both texts are constants, put together as their module loads, so this card needs no data from
 * the service.
 */
function Connector() {
  const { t } = useTranslation()
  return (
    <Card testID="connected-ai-connector" gap="$xl">
      <Section title={t('mcp.settings.connectorTitle')}>
        <AppText color="$textSecondary">{t('mcp.settings.connectorHint')}</AppText>
        <Copyable testID="connected-ai-url" text={CONNECTOR_URL} />
      </Section>
      <Section title={t('mcp.settings.claudeCodeTitle')}>
        <AppText color="$textSecondary">{t('mcp.settings.claudeCodeOAuthHint')}</AppText>
        <Copyable testID="connected-ai-oauth-command" text={OAUTH_COMMAND} />
      </Section>
    </Card>
  )
}

function Grants({
  grants,
  onDisconnect,
}: {
  grants: readonly McpGrantView[]
  onDisconnect: (grant: GrantRow) => void
}) {
  const { t, locale } = useTranslation()
  // Settled before the card, which is therefore never drawn without rows.
  if (grants.length === 0) {
    return <AppText testID="connected-ai-empty">{t('mcp.grants.empty')}</AppText>
  }
  return (
    <RowsCard>
      {grants.map((grant) => {
        // Built anew on each render, with the time of that render. The finished row, not the raw
        // grant, goes up to the disconnect view, so the question there names the grant by the same
        // title as the list.
        const row = grantRow(grant, appNow(), locale, t)
        return <Grant key={row.id} row={row} onDisconnect={() => onDisconnect(row)} />
      })}
    </RowsCard>
  )
}

function Grant({ row, onDisconnect }: { row: GrantRow; onDisconnect: () => void }) {
  const { t } = useTranslation()
  const { id, title, source, unverified, access, created, lastUsed } = row
  // `as const` keeps the exact token names, which would otherwise widen to plain strings.
  const small = { size: '$bodyS', color: '$textSecondary' } as const
  // The spoken text joins the parts into sentences and leaves out the creation date. `unverified`
  // is null for a key or a verified client, and the filter drops it: parts A, B, null, C and D
  // read as "A. B. C. D", with no empty sentence between.
  return (
    <ActionRow
      testID={`mcp-grant-${id}`}
      spoken={[title, source, unverified, access, lastUsed].filter(Boolean).join('. ')}
      action={{
        testID: `mcp-grant-revoke-${id}`,
        label: t('mcp.grants.revoke'),
        spoken: t('mcp.grants.revokeA11y', { name: title }),
        onPress: onDisconnect,
      }}
    >
      <AppText fontWeight="600" numberOfLines={1}>
        {title}
      </AppText>
      <AppText {...small}>{source}</AppText>
      {unverified && (
        <AppText size="$bodyS" color="$warningText">
          {unverified}
        </AppText>
      )}
      <AppText {...small}>{access}</AppText>
      <AppText {...small}>{created}</AppText>
      <AppText {...small}>{lastUsed}</AppText>
    </ActionRow>
  )
}
