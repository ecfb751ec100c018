import { RouteErrorBoundary } from '@/ui/states/RouteErrorBoundary'

export { RootLayout as default } from '@/shell/start/RootLayout'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'

/** A route whose file could not be fetched has no error view of its own. */
export const unstable_settings = { screenErrorBoundary: RouteErrorBoundary }
