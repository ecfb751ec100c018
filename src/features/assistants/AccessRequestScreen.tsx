/*
 * Asks a web user whether an AI assistant may use their budget, and shows what came of the answer.
 * The request arrives through a shared store; AskedConsent keeps a copy of the last one and
 * chooses between an empty text, a refusal, a login button and the request itself. Request takes
 * its state from useConsent and shows a refusal, an end or, once the client is loaded, the
 * decision. Approval carries the write switch and a proof of identity; denial needs neither.
 */
import { useState } from 'react'
import type { McpConsentError, OauthConsentView } from '@/core'
import { type PlainMessageKey, useTranslation } from '@/i18n'
import { platformName } from '@/platform/device'
import { useStore } from '@/platform/store'
import { currentSession, MCP_UI_ENABLED } from '@/services'
import { forgetConsent, pendingConsent } from '@/shell/consent/pendingConsent'
import { openLogin } from '@/shell/navigation/auth'
import { leaveConsent } from '@/shell/navigation/connectedAi'
import { HomeRedirect } from '@/shell/pages/HomeRedirect'
import { AppText, Button, Card, Notice } from '@/ui'
import { Switch } from '@/ui/controls/Switch'
import { PushedScreen } from '@/ui/page/PushedScreen'
import { LiveNotice } from '@/ui/states/LiveNotice'
import { ServiceLoad } from '@/ui/states/ServiceLoad'
import { OfOneUser } from '../identity/OfOneUser'
import { ProofForm } from '../identity/ProofForm'
import { proofNotice } from '../identity/proof'
import { clientNameLine } from './clientName'
import { useConsent } from './useConsent'

/** Where an AI assistant sends its user to be let into their budget. */
function Consent() {
  const { t } = useTranslation()
  return (
    <PushedScreen
      testID="oauth-consent"
      title={t('mcp.consent.title')}
      backLabel={t('mcp.consent.back')}
      onBack={() => {
        // Going back is no denial: neither `approve` nor `deny` of the consent is called here.
        forgetConsent()
        leaveConsent()
      }}
    >
      {platformName === 'web' ? (
        <OfOneUser>
          <AskedConsent />
        </OfOneUser>
      ) : (
        <AppText testID="oauth-consent-native">{t('mcp.consent.webOnly')}</AppText>
      )}
    </PushedScreen>
  )
}

/**
 * The flag is read once, as the module loads. With it off, Consent is never mounted, since nothing
 * else refers to it.
 */
export const AccessRequestScreen = MCP_UI_ENABLED ? Consent : HomeRedirect

/**
 * The order of the checks matters. An error shows without a session, so even a signed-out user
 * learns of it, but a request waits for the login, because mounting Request is what starts
 * useConsent.
 */
function AskedConsent() {
  const { t } = useTranslation()
  const signedIn = useStore(currentSession) !== null
  const pending = useStore(pendingConsent)
  // An answered request is no longer pending, but what came of it still shows.
  const [asked, setAsked] = useState(pending)
  // Setting state during a render makes React run this component again at once, before its
  // children. The copy follows only a value that isn't null, so the last request stays when the
  // store goes back to null. The comparison ends the loop: without it, each run would set state
  // again.
  if (pending && pending !== asked) setAsked(pending)

  if (!asked) return <AppText testID="oauth-consent-none">{t('mcp.consent.none')}</AppText>
  if (asked.kind === 'error') return <Refused reason={asked.error} />
  if (!signedIn) return <Button onPress={openLogin}>{t('auth.loginAction')}</Button>
  // The key binds all state below to one request. If another arrives, the parts mount afresh, and
  // a write switch turned on for the first doesn't carry over to the second.
  return <Request key={asked.request} request={asked.request} />
}

/**
 * `satisfies` makes the compiler demand a text for each error code, and `as const` keeps the exact
 * message keys that `t` takes.
 */
const REFUSED = {
  invalid_client: 'mcp.consent.error.invalidClient',
  invalid_redirect_uri: 'mcp.consent.error.invalidRedirect',
  invalid_request: 'mcp.consent.error.invalidRequest',
  expired_request: 'mcp.consent.error.expired',
  not_allowed: 'mcp.consent.error.notAllowed',
  unavailable: 'mcp.consent.error.unavailable',
} as const satisfies Record<McpConsentError, PlainMessageKey>

/**
 * "not_allowed" has a neutral tone, as nothing went wrong with the request itself; the other
 * reasons show as danger.
 */
function Refused({ reason }: { reason: McpConsentError }) {
  const { t } = useTranslation()
  return (
    <Notice
      testID={`oauth-consent-refused-${reason}`}
      tone={reason === 'not_allowed' ? 'neutral' : 'danger'}
      text={t(REFUSED[reason])}
    />
  )
}

/**
 * Texts for the ends that stay on the screen. "leaving" has its own branch in Request and so no
 * entry here.
 */
const ENDS = {
  left: 'mcp.consent.restored',
  'bad-redirect': 'mcp.consent.badRedirect',
  'answer-lost': 'mcp.consent.answerLost',
} as const

function Request({ request }: { request: string }) {
  const { t } = useTranslation()
  const consent = useConsent(request)
  const { load, reload, end } = consent
  // A refusal wins over any end. Only "unavailable" gets a retry button; the other reasons show
  // the notice alone. Returning here also narrows the type, so that ServiceLoad below gets a load
  // without the "refused" status.
  if (load.status === 'refused') {
    return (
      <>
        <Refused reason={load.reason} />
        {load.reason === 'unavailable' && (
          <Button testID="oauth-consent-retry" variant="tonal" onPress={reload}>
            {t('mcp.consent.retry')}
          </Button>
        )}
      </>
    )
  }
  // Has to come before the lookup in ENDS, which holds no text for it.
  if (end === 'leaving') {
    return <AppText testID="oauth-consent-leaving">{t('mcp.consent.leaving')}</AppText>
  }
  if (end) {
    return (
      <Notice
        testID={`oauth-consent-ended-${end}`}
        tone={end === 'bad-redirect' ? 'danger' : 'neutral'}
        text={t(ENDS[end])}
      />
    )
  }
  return (
    <ServiceLoad name="oauth-consent" texts="mcp.consent" load={load} onRetry={reload}>
      {(client) => <Decision client={client} consent={consent} />}
    </ServiceLoad>
  )
}

/** Why the request still waits for its decision, as far as anybody can tell. */
const FAILURES = {
  offline: 'mcp.consent.actionOffline',
  failed: 'mcp.consent.actionFailed',
  unclear: 'mcp.consent.offline',
} as const

/**
 * A press on deny is enough to refuse, while approval goes through ProofForm, which hands over the
 * proof to send along with the switch. While either action runs, `busy` isn't null: the form is
 * told so and the deny button is disabled, but that button shows itself as busy only for its own
 * action.
 */
function Decision({
  client,
  consent,
}: {
  client: OauthConsentView
  consent: ReturnType<typeof useConsent>
}) {
  const { t } = useTranslation()
  // Starts off, so an approval without a touch of the switch passes `false`.
  const [write, setWrite] = useState(false)
  // A refusal concerns the proof and gets its words from proofNotice; a failure is looked up in
  // FAILURES. Each has its own live notice below the form.
  const { busy, refusal, failure } = consent
  return (
    <>
      <Client client={client} />
      <Card testID="oauth-consent-rights" gap="$md">
        <AppText fontWeight="600">{t('mcp.consent.rightsTitle')}</AppText>
        <AppText>{t('mcp.consent.rightRead')}</AppText>
        <AppText>{t('mcp.consent.rightNoEdit')}</AppText>
        <Switch
          testID="oauth-consent-write"
          label={t('mcp.consent.writeLabel')}
          hint={t('mcp.consent.writeHint')}
          value={write}
          onChange={setWrite}
        />
      </Card>
      <Notice testID="oauth-consent-phishing" tone="warning" text={t('mcp.consent.phishing')} />
      <ProofForm
        testID="oauth-consent-proof"
        submitLabel={t('mcp.consent.approve')}
        busy={busy !== null}
        refusal={refusal}
        onProof={(proof) => consent.approve(write, proof)}
        onEdit={consent.clearRefusal}
      />
      <LiveNotice testID="oauth-consent-proof-error" text={refusal && proofNotice(refusal, t)} />
      <LiveNotice testID="oauth-consent-action-error" text={failure && t(FAILURES[failure])} />
      <Button
        testID="oauth-consent-deny"
        variant="text"
        busy={busy === 'deny'}
        disabled={busy !== null}
        onPress={consent.deny}
      >
        {t('mcp.consent.deny')}
      </Button>
    </>
  )
}

/** Who asks, in the client's words and in Kavro's, and where the browser goes afterwards. */
function Client({ client }: { client: OauthConsentView }) {
  const { t } = useTranslation()
  // The heading names the host, and the name that the client chose comes second, held to one line
  // because clientNameLine sets no limit on length. A name of nothing but spaces comes out empty,
  // and its line is then left out.
  const name = clientNameLine(client.clientName)
  return (
    <Card testID="oauth-consent-client" gap="$md">
      <AppText size="$titleS" role="heading" aria-level={2}>
        {t('mcp.consent.asks', { host: client.clientHost })}
      </AppText>
      {name && (
        <AppText testID="oauth-consent-client-name" numberOfLines={1}>
          {t('mcp.consent.clientName', { name })}
        </AppText>
      )}
      {client.verified ? (
        <AppText testID="oauth-consent-verified" color="$brandText">
          {t('mcp.consent.verified')}
        </AppText>
      ) : (
        <Notice
          testID="oauth-consent-unverified"
          tone="warning"
          text={t('mcp.consent.unverified')}
        />
      )}
      <AppText testID="oauth-consent-redirect">
        {t('mcp.consent.returnsTo', { host: client.redirectHost })}
      </AppText>
      {client.loopback && (
        <Notice testID="oauth-consent-loopback" tone="warning" text={t('mcp.consent.loopback')} />
      )}
    </Card>
  )
}
