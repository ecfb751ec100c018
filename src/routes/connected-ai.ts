export { ConnectedAiScreen as default } from '@/features/assistants/ConnectedAiScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
