export { TransactionForm as default } from '@/features/transactions/form/TransactionForm'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
