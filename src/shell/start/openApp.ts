// Before anything makes the database: by its file the store knows whether the app is new here.
import '@/platform/secureStore'
// At once: a phone's system asks for the app as soon as its code has run.
import './registerApp'
