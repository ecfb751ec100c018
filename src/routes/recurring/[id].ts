export { EditRecurringScreen as default } from '@/features/recurring/EditRecurringScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
