export { QuickScreen as default } from '@/features/checks/QuickScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
