export { ContributeScreen as default } from '@/features/spaces/contribution/ContributeScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
