export { NotificationsScreen as default } from '@/features/settings/notifications/NotificationsScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
