export { AccessRequestScreen as default } from '@/features/assistants/AccessRequestScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
