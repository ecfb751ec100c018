export { PlaceholderScreen as default } from '@/shell/pages/PlaceholderScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
