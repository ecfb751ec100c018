export { SessionsScreen as default } from '@/features/sessions/SessionsScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
