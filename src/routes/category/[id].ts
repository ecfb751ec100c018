export { EditCategoryScreen as default } from '@/features/categories/EditCategoryScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
