import { open } from './moves'

export const openHome = () => open('/')
