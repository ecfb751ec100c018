export { NewAccountScreen as default } from '@/features/accounts/NewAccountScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
