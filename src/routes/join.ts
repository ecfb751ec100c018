export { JoinLinkScreen as default } from '@/features/spaces/join/JoinLinkScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
