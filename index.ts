// These come before the router: it remembers the address it finds, and some links carry a secret in
// it; and it follows the browser's steps, which an unsaved form may want to hold.
import '@/shell/consent/pendingConsent'
import '@/shell/joinLink/pendingJoin'
import '@/shell/pages/pageAddress'
import '@/platform/browserSteps'
import 'expo-router/entry'
// A browser fetches the other routes after the start; one that is opened before it is there shows
// 0.3 s later at the earliest. The start screen and the form behind its button come along at once.
import '@/routes/_layout'
import '@/routes/(tabs)/_layout'
import '@/routes/(tabs)/index'
import '@/routes/transaction/_layout'
import '@/routes/transaction/new'
