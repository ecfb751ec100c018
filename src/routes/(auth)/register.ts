export { RegisterScreen as default } from '@/features/signIn/RegisterScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
