export { BudgetScreen as default } from '@/features/budget/BudgetScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
