export { SpaceScreen as default } from '@/features/spaces/SpaceScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
