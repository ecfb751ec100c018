export { SpaceLayout as default } from '@/shell/pages/overlays'
