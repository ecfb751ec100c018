export { MoreScreen as default } from '@/features/settings/MoreScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
