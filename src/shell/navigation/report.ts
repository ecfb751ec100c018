import { backOr, open } from './moves'

export const REPORT_SETTINGS_ROUTE = '/report-settings'

export const openReport = () => open('/report')
export const closeReport = () => backOr('/')
export const openReportSettings = () => open(REPORT_SETTINGS_ROUTE)
export const closeReportSettings = () => backOr('/more')
