export { CategoryLayout as default } from '@/shell/overlays'
