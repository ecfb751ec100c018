// These come before the router: it remembers the address it finds, and some links carry a secret in
// it; and it follows the browser's steps, which an unsaved form may want to hold.
import '@/features/signIn/awaitedCode'
import '@/shell/consent/pendingConsent'
import '@/shell/joinLink/pendingJoin'
import '@/shell/pages/pageAddress'
import '@/platform/browserSteps'
import '@/shell/start/openApp'
