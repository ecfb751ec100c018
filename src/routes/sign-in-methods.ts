export { SignInMethodsScreen as default } from '@/features/signInMethods/SignInMethodsScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
