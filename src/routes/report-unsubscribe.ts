export { HomeRedirect as default } from '@/shell/HomeRedirect'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/RouteErrorBoundary'
