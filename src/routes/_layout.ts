import '@/shell/browserBackGuard' // before the router hears of the browser's steps

export { RootLayout as default } from '@/shell/RootLayout'
