export { EraseAccountScreen as default } from '@/features/deletion/DeletionScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
