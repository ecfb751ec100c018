export { ContributionScreen as default } from '@/features/spaces/contribution/ContributionScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
