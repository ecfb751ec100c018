export { QuickScreen as default } from '@/features/budget/QuickScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
