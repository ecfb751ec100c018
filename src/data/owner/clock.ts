import { serviceNowMs } from '@/services'

/** The `updatedAt` of a row written now, on the clock that the service shares. */
export const newUpdatedAt = (): Date => new Date(serviceNowMs())
