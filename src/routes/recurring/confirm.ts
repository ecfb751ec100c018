export { ConfirmRecurringScreen as default } from '@/features/recurring/ConfirmRecurringScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
