export { CategoryListScreen as default } from '@/features/categories/CategoryListScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
