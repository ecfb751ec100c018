export { RejectionsScreen as default } from '@/shell/RejectionsScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/RouteErrorBoundary'
