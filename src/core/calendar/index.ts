export {
  addCivilDays,
  type CivilDay,
  civilDay,
  civilDaysUntil,
  civilWeekday,
  earlierDay,
  isCivilDay,
  isoDate,
  laterDay,
  monthlyBounds,
  startOfWeekDay,
} from './days'
export * from './reportPeriods'
export * from './rrule'
export * from './startDays'
