export { SpaceCreateForm as default } from '@/features/spaces/SpaceCreateForm'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
