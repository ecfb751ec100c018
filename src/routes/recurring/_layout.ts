export { RecurringLayout as default } from '@/shell/overlays'
