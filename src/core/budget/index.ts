export * from './agreement'
export {
  dailyPace,
  daysLeftInPeriod,
  discretionaryPool,
  freeToSpend,
  limitUsage,
  type Obligation,
  periodSpent,
  type ReserveBreakdown,
  reserveBreakdown,
  reserved,
} from './budget'
export * from './canISpend'
export {
  type CategoryEnvelope,
  categoryEnvelope,
  categoryEnvelopes,
  categoryRemaining,
} from './envelopes'
export * from './periodChain'
export * from './periodSummary'
export * from './planned'
export * from './quickQueries'
export * from './report'
export { type ReportCurrency, reportCurrency } from './reportCurrency'
export * from './reportModel'
export * from './rows'
