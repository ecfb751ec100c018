export { AuthLayout as default } from '@/shell/pages/overlays'
