export { TransactionLayout as default } from '@/shell/pages/overlays'
