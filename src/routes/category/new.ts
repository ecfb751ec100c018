export { CategoryForm as default } from '@/features/categories/CategoryForm'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
