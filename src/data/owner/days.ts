import { monthlyBounds as monthOfDay } from '@/core'
import { dayKeyOf } from '@/i18n'

/** The day of a moment on the device's own calendar. */
export const localDayOf = dayKeyOf

/** First and last day of the calendar month in which the device sees this moment. */
export const monthlyBounds = (moment: Date) => monthOfDay(localDayOf(moment))
