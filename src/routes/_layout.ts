import { RouteErrorBoundary } from '@/ui/RouteErrorBoundary'

export { RootLayout as default } from '@/shell/RootLayout'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/RouteErrorBoundary'

/** A route whose file could not be fetched has no error view of its own. */
export const unstable_settings = { screenErrorBoundary: RouteErrorBoundary }
