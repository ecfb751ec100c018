export { LoginScreen as default } from '@/features/signIn/LoginScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
