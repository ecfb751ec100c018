export { CategoryLayout as default } from '@/shell/pages/overlays'
