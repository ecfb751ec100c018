export { SpaceJoinForm as default } from '@/features/spaces/join/SpaceJoinForm'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
