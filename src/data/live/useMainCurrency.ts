import { mainCurrencyQuery } from '../access/settings'
import { mainCurrencyOf } from '../money/mainCurrency'
import type { Scope } from '../scope/scope'
import { type Load, mapLoad } from './load'
import { useScopedQuery } from './useScopedQuery'

/** The main currency of a scope, by default the active one; null when there is none to reckon in. */
export const useMainCurrency = (scope?: Scope): Load<string | null> =>
  mapLoad(
    useScopedQuery(() => mainCurrencyQuery(scope)),
    ([settings]) => mainCurrencyOf(settings?.mainCurrency),
  )
