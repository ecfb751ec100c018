export { ReportSettingsScreen as default } from '@/features/reports/mail/ReportSettingsScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
