import { WEB_APP_HOST } from '@/platform/buildSettings'

/** Texts of connecting AI assistants. */
export const assistants = {
  mcp: {
    consent: {
      title: 'Connect an assistant',
      back: 'Back',
      webOnly: `Connecting Claude is confirmed in the browser. Start connecting Kavro in Claude, and the confirmation page will open on ${WEB_APP_HOST}.`,
      none: 'No connection request here. Start connecting Kavro in Claude again.',
      offline: 'No connection. The request could not be checked.',
      failed: 'The request could not be checked.',
      retry: 'Try again',
      leaving: 'Returning to the assistant...',
      asks: '{{host}} asks for access to Kavro',
      clientName: 'Calls itself: {{name}}',
      verified: 'Verified Claude client',
      unverified:
        'Third-party client. Kavro has not checked who runs it. Allow only if you know this app.',
      returnsTo: 'After your decision you will return to {{host}}',
      loopback: 'You will return to a program on this computer.',
      rightsTitle: 'The assistant will be able to',
      rightRead:
        'Read every budget you have access to now and at the time of each request: your personal budget and shared budgets.',
      rightNoEdit: 'It cannot edit or delete anything.',
      writeLabel: 'Allow adding expenses',
      writeHint: 'Off: the assistant only reads. On: it can also add new expenses.',
      phishing:
        'Allow only if you yourself started connecting Kavro in Claude in the last few minutes. Access goes to the Claude account where the connection was started.',
      approve: 'Allow',
      deny: 'Deny',
      actionOffline: 'No connection. Nothing was decided, try again.',
      actionFailed: 'The decision was not saved. Try again.',
      badRedirect:
        'The return address looks wrong. Nothing was sent. Start connecting again in Claude.',
      restored:
        'The decision has already been sent to the assistant. To connect again, start in Claude.',
      answerLost:
        'Your decision was saved, but the way back to the assistant got lost. To connect it, start again in Claude.',
      error: {
        invalidClient: 'This app could not be verified. Start connecting again in Claude.',
        invalidRedirect:
          'The return address of the app does not match its registration. Connection is not possible.',
        invalidRequest: 'The connection request is damaged. Start connecting again in Claude.',
        expired: 'The connection request has expired. Start connecting again in Claude.',
        notAllowed: 'Connecting assistants is not available for your account yet.',
        unavailable: 'Connecting assistants is temporarily unavailable. Try again later.',
      },
    },
    proof: {
      password: 'Password',
      passwordRequired: 'Enter your password.',
      passwordOnly: 'This account has a password: confirm with it.',
    },
    settings: {
      title: 'Claude and AI assistants',
      back: 'Back',
      intro: 'Connect Claude to Kavro to ask about your budget and add expenses in a conversation.',
      connectorTitle: 'Connector address',
      connectorHint:
        'In Claude on the web: Settings, Connectors, add a custom connector with this address.',
      claudeCodeTitle: 'Claude Code',
      claudeCodeOAuthHint:
        'Run this command, then type /mcp in Claude Code and sign in to Kavro in the browser.',
      copy: 'Copy',
      share: 'Share',
      copied: 'Copied',
      shared: 'Share sheet opened. Check that the text went where you chose.',
      copyFailed: 'Could not copy. Select the text and copy it by hand.',
    },
    grants: {
      title: 'Connected',
      empty: 'No assistants connected.',
      offline: 'No connection. The list could not be loaded.',
      failed: 'The list could not be loaded.',
      retry: 'Try again',
      unnamedKey: 'Key without a name',
      unnamedApp: 'App without a name',
      keySource: 'Personal key {{hint}}...',
      appSource: 'App {{host}}',
      unverified: 'Third-party client',
      accessRead: 'Read only',
      accessWrite: 'Read and add expenses',
      created: 'Connected {{date}}',
      lastUsed: 'Last used {{date}}',
      neverUsed: 'Not used yet',
      revoke: 'Disconnect',
      revokeA11y: 'Disconnect {{name}}',
      revokeTitle: 'Disconnect {{name}}?',
      revokeBody:
        'The assistant loses access to Kavro right away. To use it again, connect it anew.',
      actionOffline: 'No connection. Nothing was disconnected.',
      actionFailed: 'Could not disconnect. Try again.',
    },
    keys: {
      hint: 'A personal key connects Claude Code without the browser. Keep it secret, like a password.',
      create: 'Create a key',
      createTitle: 'New personal key',
      createBody:
        'The key works only for the assistant connection and does not expire. You can disconnect it here at any time.',
      name: 'Key name',
      createAction: 'Create key',
      notAllowed: 'Connecting assistants is not available for your account yet.',
      limit: 'You already have the maximum number of keys. Disconnect an unused one first.',
      unavailable: 'Connecting assistants is temporarily unavailable. Try again later.',
      offline: 'No connection. The key was not created.',
      failed: 'The key was not created. Try again.',
      lost: 'The key was created, but it got lost on the way. Disconnect it in the list and create another one.',
      shownTitle: 'Your key',
      shownOnce:
        'The key is shown only once. Copy it now: Kavro does not store it in readable form.',
      commandHint: 'Command for Claude Code with this key:',
      projectHint:
        // biome-ignore lint/suspicious/noTemplateCurlyInString: the reader copies this text as it stands
        'For a project, keep the key in the KAVRO_MCP_TOKEN environment variable and write "Authorization": "Bearer ${KAVRO_MCP_TOKEN}" in .mcp.json instead of the key itself.',
      done: 'Done',
    },
  },
} as const
