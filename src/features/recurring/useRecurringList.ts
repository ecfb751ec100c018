import { accountsQuery } from '@/data/access/accounts'
import { recurringQuery } from '@/data/access/recurring'
import { mainCurrencyQuery } from '@/data/access/settings'
import { spaceAccountsQuery } from '@/data/access/spaces'
import { all, dispensable, type Load, leftOutOf, mapLoad } from '@/data/live/load'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { mainCurrencyOf } from '@/data/money/mainCurrency'
import { useCurrentRates } from '@/data/rates/useCurrentRates'
import { blockedIndex, recurringHealth } from '@/data/recurring/health'
import type { Scope } from '@/data/scope/scope'
import { useCategories } from '@/data/seeding/useCategories'
import { localDayOf, useToday, useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import { type TemplateRow, templateRow } from './listRows'
import { type RecurringGroup, recurringGroups } from './model'

type RecurringList = {
  groups: readonly RecurringGroup<TemplateRow>[]
  /** How many damaged templates were left out. */
  excluded: number
}

/** A scope's recurring items, in the groups that their list shows. */
export function useRecurringList(scope: Scope): Load<RecurringList> {
  const { t, locale } = useTranslation()
  const today = localDayOf(useToday())
  const blocked = blockedIndex(useStore(recurringHealth))
  const items = useScopedQuery(recurringQuery.list, scope)
  const load = all(
    items,
    dispensable(useCategories(scope)),
    dispensable(useScopedQuery(accountsQuery.list, scope)),
    dispensable(useScopedQuery(spaceAccountsQuery)),
    dispensable(useScopedQuery(mainCurrencyQuery, scope)),
    dispensable(useCurrentRates()),
  )
  return mapLoad(
    load,
    ([templates, categories, accounts, spaceAccounts, mainCurrencies, rateOf]) => {
      const sources = { categories, accounts, spaceAccounts, blocked }
      const groups = recurringGroups({
        rows: templates.map((template) => templateRow(template, sources, t)),
        mainCurrency: mainCurrencyOf(mainCurrencies?.[0]?.mainCurrency),
        rateOf: rateOf ?? (() => null),
        today,
        locale,
      })
      return { groups, excluded: leftOutOf(items) }
    },
  )
}
