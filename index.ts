// These come before the router: it remembers the address it finds, and some links carry a secret in
// it; and it follows the browser's steps, which an unsaved form may want to hold.
import '@/shell/consent/pendingConsent'
import '@/shell/joinLink/pendingJoin'
import '@/shell/pages/pageAddress'
import '@/platform/browserSteps'
import 'expo-router/entry'
// A browser fetches each route when it is opened, and shows it 0.3 s later at the earliest. The start
// screen and the form behind its button come along at once.
import '@/routes/_layout'
import '@/routes/(tabs)/_layout'
import '@/routes/(tabs)/index'
import '@/routes/transaction/_layout'
import '@/routes/transaction/new'
