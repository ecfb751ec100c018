import { backFrom, browse, open } from './moves'

/** The site of the source that the automatic rates come from. */
const ERAPI_ATTRIBUTION_URL = 'https://www.exchangerate-api.com'

export const openFxRates = () => open('/fx-rates')
export const closeFxRates = () => backFrom('/fx-rates')
export const openRatesAttribution = () => browse(ERAPI_ATTRIBUTION_URL, 'fx')
