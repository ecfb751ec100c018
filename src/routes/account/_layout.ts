export { AccountLayout as default } from '@/shell/pages/overlays'
