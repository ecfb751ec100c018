export { TransactionsScreen as default } from '@/features/transactions/list/TransactionsScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
