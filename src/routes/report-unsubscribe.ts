export { HomeRedirect as default } from '@/shell/pages/HomeRedirect'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
