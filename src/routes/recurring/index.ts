export { RecurringListScreen as default } from '@/features/recurring/RecurringListScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
