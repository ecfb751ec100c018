export { ForgotPasswordScreen as default } from '@/features/signIn/ForgotPasswordScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
