export { RejectionsScreen as default } from '@/shell/rejections/RejectionsScreen'
export { RouteErrorBoundary as ErrorBoundary } from '@/ui/states/RouteErrorBoundary'
