import { open } from './moves'

export const openNewAccount = () => open('/account/new')
export const openAccount = (id: string) => open(`/account/${id}`)
