// Both come before the router: it remembers the address it finds, and some links carry a secret in
// it; and it follows the browser's steps, which an unsaved form may want to hold.
import '@/shell/pageAddress'
import '@/shell/browserBackGuard'
import 'expo-router/entry'
