export { SpaceLayout as default } from '@/shell/overlays'
