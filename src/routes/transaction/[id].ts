export { EditTransactionScreen as default } from '@/features/transactions/form/EditTransactionScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
