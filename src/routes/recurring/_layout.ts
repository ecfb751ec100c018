export { RecurringLayout as default } from '@/shell/pages/overlays'
