export { TransactionLayout as default } from '@/shell/overlays'
