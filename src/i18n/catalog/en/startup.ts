/** Texts of the gates before the app, of sync, and of changes the server refused. */
export const startup = {
  bootstrap: {
    error: "Couldn't load your data.",
    retry: 'Try again',
    otherTab: {
      title: 'Kavro is open in another tab',
      body: 'Keep working there. To open Kavro here, close that tab and reload this page.',
    },
    oldTab: {
      title: 'Kavro is open in another tab',
      body: 'An older version of Kavro is open in another tab. Close the old tab and reload this page.',
    },
    unsupported: {
      title: "This browser isn't supported",
      body: "This browser lacks the mechanism that keeps two tabs from corrupting each other's data. Open Kavro in a current version of Chrome, Edge, Firefox or Safari.",
    },
    noPlace: {
      title: "This browser can't keep your data",
      body: 'Kavro keeps your records in the browser, and this one gives it no room. Open Kavro in a window that is not private, and allow it to store data there. Or try a current version of Chrome, Edge, Firefox or Safari.',
    },
    noSpace: {
      title: 'No space left on this device',
      body: 'Your records are safe, but Kavro needs a little free space to open them. Delete something else from this device, then try again.',
    },
    cleared: {
      title: 'The data of this site was deleted',
      body: 'Kavro was open while its data was deleted in this browser. What is in your account comes back when you sign in; everything else starts anew.',
      again: 'Start anew',
    },
    blocked: {
      title: 'Records on this device are neither shown nor sent',
      foreignBody:
        'You are signed in as {{email}}, but this device holds records belonging to a different account. Until it is clear whose data this is, the app will show nothing, change nothing and send nothing to the server: otherwise someone else’s records would end up in your account. Nothing has been changed or lost.',
      ambiguousBody:
        'This device holds more than one set of settings and we cannot tell which one is yours. We will not guess: the amounts shown could turn out to be someone else’s. So nothing is shown and nothing is sent to the account.',
      diagnostics: 'Account {{email}}, foreign owners: {{owners}}',
    },
    offline: {
      title: 'No connection to the server',
      body: "Couldn't check your sign-in. Data in this browser is untouched. Check your connection and try again.",
    },
    erasing: {
      title: 'Erasing Kavro data in this browser…',
      body: 'If you close this page now, the rest is erased the next time Kavro is opened here.',
    },
    wipeFailed: {
      title: "Couldn't erase Kavro data in this browser",
      body: "Close all Kavro tabs and windows, then reload this page. Kavro won't open here until the data is erased.",
      reload: 'Reload page',
    },
  },
  sync: {
    pending: 'not sent: {{n}}',
    staleBuild: {
      title: 'A new version of Kavro is available.',
      action: 'Tap to update: you stay signed in and unsent changes are kept.',
    },
    clientOutdated: {
      title: 'This version is out of date. Please update the app.',
      action: 'Update',
    },
    clockSkew: {
      ahead:
        'Your device clock is {{n}} h ahead of the actual time. New transactions may land on the wrong day or month. Check the date and time in your device settings.',
      behind:
        'Your device clock is {{n}} h behind the actual time. New transactions may land on the wrong day or month. Check the date and time in your device settings.',
    },
    refresh: {
      running: 'Syncing...',
      synced: 'Synced',
      offline: 'No connection. Changes will be sent when you are back online',
      timeout: 'The server did not respond in time. Try again later',
      streamDown: 'The sync server is unavailable. Your entries will be sent once it responds.',
      unavailable: 'The server is unavailable right now. Try again later',
      notConnected: 'Sync is still starting. Try again in a minute',
      stalled: 'Sent, but incoming changes are stalled',
      button: 'Refresh',
      buttonBusy: 'Refreshing...',
      buttonA11y: 'Refresh: sync now',
      uploadError: {
        server: 'The server did not accept changes. We will retry automatically',
        contract: 'The app is out of date: update it to send changes',
        tooLarge: 'Changes do not fit in one request. Sending in parts',
        rateLimited: 'Too many requests. We will retry a bit later',
      },
    },
    state: {
      off: 'Sync is off: records stay on this device only',
      offline: 'No connection to the server',
      connecting: 'Connecting...',
      syncing: 'Syncing...',
      'first-sync-stalled': 'First sync is not completing',
      stalled: 'Incoming changes are stalled',
      'contract-mismatch': 'App is out of date: records are not being sent',
      synced: 'Everything is sent',
      unknown: 'Whether anything was sent is unknown',
    },
  },
  rejections: {
    bar_one: '{{count}} change was not saved on the server',
    bar_other: '{{count}} changes were not saved on the server',
    personalErased_one:
      '{{count}} entry was not saved: personal data was cleared on another device',
    personalErased_other:
      '{{count}} entries were not saved: personal data was cleared on another device',
    title: 'Not saved on the server',
    intro:
      'The server did not accept these changes. They are no longer on this device, or they went back to how they were.',
    empty: 'Everything is saved.',
    dismiss: 'Got it',
    back: 'Back',
    tag: {
      created: 'Record disappeared',
      edited: 'Edit rolled back',
      deleted: 'Record came back',
    },
    reason: {
      appOutdated:
        'This version of the app sends this transaction in a form the server no longer accepts. Update the app.',
      duplicate: 'The same record already exists.',
      appError: 'The app sent the data in a wrong form.',
      missingOrInaccessible:
        'It refers to a record that is not on the server or that you no longer have access to.',
      neutral: 'The server declined this change.',
      contributionPair: 'Contribution not saved: the server cancelled both of its parts.',
      contributionPairMissing:
        'Contribution not saved: the server cancelled both of its parts - one refers to a record that doesn’t exist or that you no longer have access to.',
      contributionPairDuplicate:
        'Contribution not saved: the server cancelled both of its parts - this record already exists.',
      contributionPairStale:
        'Contribution not saved: the server cancelled both of its parts - one of them was already changed on another device.',
      ownerOnly: 'Only the shared budget owner can do this.',
      personalErased:
        'Personal data was cleared on another device, and this entry was made before that.',
      moveStayedShared: 'The move didn’t go through, the transaction stayed in the shared budget.',
      rateRestamp:
        'This version of the app would round the transaction’s rate after the main currency changed, and the amount in the main currency would come out wrong. Update the app and make the change again.',
      tombstoneExpired:
        'This entry was deleted more than 30 days ago and its contents have already been erased. It can’t be restored; create it again.',
      amountMainIdentity:
        'The transaction is in the main currency, but its amount in the main currency differs from the amount. The server doesn’t save such an entry: open the transaction and save it again.',
      moveStayedPersonal:
        'The move didn’t go through, the transaction stayed in the personal budget.',
    },
    what: {
      transaction: '{{type}} · {{date}}',
      transactionUndated: '{{type}}',
      transactionEdit: 'Transaction',
      account: 'Account',
      accountNamed: 'Account “{{name}}”',
      category: 'Category',
      categoryNamed: 'Category “{{name}}”',
      accountGroup: 'Account group',
      budget: 'Budget',
      recurring: 'Recurring transaction',
      settings: 'Settings',
      quickQuery: 'Quick check',
      row: 'Record',
    },
    type: {
      expense: 'Expense',
      income: 'Income',
      transfer: 'Transfer',
    },
  },
  pwa: {
    dismiss: 'Close',
    iosHint: {
      title: 'Add Kavro to your Home Screen',
      detail: 'Tap Share, then "Add to Home Screen"',
    },
    install: {
      title: 'Install the app',
      detail: 'Kavro opens in its own window, without browser tabs',
      detailPlay: 'Opens Kavro on Google Play',
    },
  },
  consent: {
    title: 'Crash reports',
    body: 'Crash reports help us find and fix errors in Kavro. They contain no amounts, names, notes or email. Not now keeps the settings as they are.',
    crashNote:
      'Crash reports are on: they contain only what broke and where, without your data and without a device identifier. You can turn them off in More, Privacy.',
    crashNoteOff: 'Crash reports are off, as you chose. You can turn them on in More, Privacy.',
    crashNoteOffAllow: 'Crash reports are off right now. Allow turns them on.',
    nativeNote:
      "Allow also turns on detailed crash reports: they include crashes of the app's system layer with a random installation identifier, so we can see whether a crash repeats. Detailed reports start from the next launch.",
    allow: 'Allow',
    allowNativeA11y: 'Allow, including detailed crash reports',
    allowWebA11y: 'Allow crash reports',
    webNote:
      'Allow turns on crash reports: they contain only what broke and where, without your data and without a device identifier.',
    notNow: 'Not now',
    customize: 'Customize',
    save: 'Save',
  },
} as const
