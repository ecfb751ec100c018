export { RecurringForm as default } from '@/features/recurring/RecurringForm'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
