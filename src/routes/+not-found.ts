export { NotFoundScreen as default } from '@/shell/pages/NotFoundScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
