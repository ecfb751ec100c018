export { ReportScreen as default } from '@/features/reports/ReportScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
