export { FxRatesScreen as default } from '@/features/settings/rates/FxRatesScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
