export { EditAccountScreen as default } from '@/features/accounts/EditAccountScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
