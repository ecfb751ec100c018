import { type CivilDay, monthlyBounds as monthOfDay } from '@/core'
import { dayKeyOf } from '@/i18n'

/** The day of a moment on the device's own calendar. */
export const localDayOf = dayKeyOf

/** The moment at which the device begins a day, which also stands for the day as a whole. */
export const isoToLocalDate = (day: CivilDay): Date => new Date(`${day}T00:00`)

/** First and last day of the calendar month in which the device sees this moment. */
export const monthlyBounds = (moment: Date) => monthOfDay(localDayOf(moment))
