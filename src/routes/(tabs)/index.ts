export { DashboardScreen as default } from '@/features/home/DashboardScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
