import { backFrom, open } from './moves'

const REPORT_SETTINGS_ROUTE = '/report-settings'

export const openReport = () => open('/report')
export const closeReport = () => backFrom('/report')
export const openReportSettings = () => open(REPORT_SETTINGS_ROUTE)
export const closeReportSettings = () => backFrom('/report-settings')
