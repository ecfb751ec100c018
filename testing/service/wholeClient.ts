/* All that the app's client can do: also the calls whose outcome its screens get as a record. */

export * from '@/services'
export * from '@/services/api/connectedAiApi'
export * from '@/services/api/dataApi'
export * from '@/services/api/reportsApi'
export * from '@/services/api/signInApi'
