import { type CivilDay, isoDate, monthlyBounds } from '@/core'

// Days as the device's own calendar has them, whatever day it is in Greenwich.

/** The day in which the device sees this moment. */
export const localDayOf = (moment: Date): CivilDay =>
  isoDate(moment.getFullYear(), moment.getMonth() + 1, moment.getDate())

/** The moment at which the device begins a day, which also stands for the day as a whole. */
export const startOfLocalDay = (day: CivilDay): Date => new Date(`${day}T00:00`)

/**
 * The moment of what belongs to a day as a whole: also half the world away, it lies on that day.
 */
export const noonOfLocalDay = (day: CivilDay): Date => new Date(`${day}T12:00`)

/**
 * When the day of this moment began, which tells it from all others: also from the same day in
 * another time zone, where moments may lie on other days.
 */
export const dayBeginMs = (moment: Date): number => startOfLocalDay(localDayOf(moment)).getTime()

/** First and last day of the calendar month in which the device sees this moment. */
export const localMonthOf = (moment: Date) => monthlyBounds(localDayOf(moment))
