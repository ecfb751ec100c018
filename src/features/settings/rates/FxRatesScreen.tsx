import ExternalLink from 'lucide-react-native/icons/external-link'
import { useState } from 'react'
import type { View } from 'react-native'
import { accountsQuery } from '@/data/access/accounts'
import { mainCurrencyQuery } from '@/data/access/settings'
import { useHeld } from '@/data/live/held'
import { all, leftOutOf, mapLoad } from '@/data/live/load'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { mainCurrencyOf } from '@/data/money/mainCurrency'
import { fxOverridesQuery, overridesOf } from '@/data/rates/overrides'
import { latestQuotesQuery } from '@/data/rates/quotes'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { localDayOf, useToday, useTranslation } from '@/i18n'
import { closeFxRates, openRatesAttribution } from '@/shell/navigation/fxRates'
import { AppText, Button, QueryState } from '@/ui'
import { focusForReader } from '@/ui/a11y/a11y'
import { FreshChoices } from '@/ui/a11y/FreshChoices'
import { CurrencyPicker } from '@/ui/choices/CurrencyPicker'
import { FormBlock } from '@/ui/fields/FormBlock'
import { LinkRow, RowsCard } from '@/ui/lists/LinkRow'
import { PushedScreen } from '@/ui/page/PushedScreen'
import { ExcludedRowsNote } from '@/ui/states/ExcludedRowsNote'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { FxPairRow } from './FxPairRow'
import { fxPairs } from './fxPairs'

function takeFocus(button: View | null) {
  const place = { current: button }
  focusForReader(place)
  return () => {
    place.current = null
  }
}

/** The rates that new transactions take, and the user's own in their place. */
export function FxRatesScreen() {
  const { t } = useTranslation()
  const [added, setAdded] = useState<readonly string[]>([])
  const [picking, setPicking] = useState(false)
  const [openPair, setOpenPair] = useState<string | null>(null)
  const load = useFxPairs(added)
  const wide = useWideWeb()
  const addButton = load.status === 'ready' && !picking && (
    <Button
      testID="fx-rates-add"
      variant="tonal"
      density={wide ? 'dense' : 'regular'}
      // The choice took its place, and gives the focus back with it.
      ref={added.length > 0 ? takeFocus : undefined}
      onPress={() => setPicking(true)}
    >
      {t('fx.settings.addPair')}
    </Button>
  )

  return (
    <PushedScreen
      testID="fx-rates"
      title={t('fx.settings.title')}
      onBack={closeFxRates}
      trailing={wide && addButton}
    >
      <AppText size="$bodyS" color="$textSecondary">
        {t('fx.settings.hint')}
      </AppText>
      {load.status !== 'ready' ? (
        <QueryState state={load} />
      ) : (
        <>
          <ExcludedRowsNote count={load.value.leftOut} />
          {load.value.pairs.length === 0 ? (
            <AppText testID="fx-rates-empty" color="$textSecondary">
              {t('fx.settings.empty')}
            </AppText>
          ) : (
            <RowsCard>
              {load.value.pairs.map((pair) => (
                <FxPairRow
                  key={pair.key}
                  pair={pair}
                  open={pair.key === openPair}
                  onOpen={() => setOpenPair(pair.key)}
                  onClose={() => setOpenPair((open) => (open === pair.key ? null : open))}
                />
              ))}
            </RowsCard>
          )}
          {picking && (
            <FormBlock title={t('fx.settings.addPair')}>
              <FreshChoices title={t('fx.settings.addPair')}>
                <CurrencyPicker
                  onChange={(currency) => {
                    setAdded([...added, currency])
                    setPicking(false)
                  }}
                />
              </FreshChoices>
            </FormBlock>
          )}
          {!wide && addButton}
        </>
      )}
      <RowsCard>
        <LinkRow
          testID="fx-attribution"
          title={t('fx.attribution')}
          glyph={ExternalLink}
          onPress={openRatesAttribution}
        />
      </RowsCard>
    </PushedScreen>
  )
}

/** The pairs of the personal budget, with those of currencies that no account holds yet. */
function useFxPairs(added: readonly string[]) {
  const today = localDayOf(useToday())
  const accounts = useScopedQuery(accountsQuery.list, PERSONAL_SCOPE)
  const ownRates = useScopedQuery(fxOverridesQuery)
  const load = all(
    useScopedQuery(mainCurrencyQuery, PERSONAL_SCOPE),
    accounts,
    ownRates,
    // At midnight it is another query, which must not close a rate that is being typed.
    useHeld(useScopedQuery(latestQuotesQuery, today)),
  )
  return mapLoad(load, ([settings, held, overrides, quotes]) => {
    const main = mainCurrencyOf(settings[0]?.mainCurrency)
    const leftOut = leftOutOf(accounts, ownRates)
    if (!main) return { pairs: [], leftOut }
    const currencies = [...held.map(({ currency }) => currency), ...added]
    const known = { overrides: overridesOf(overrides), quotes, today }
    return { pairs: fxPairs(main, currencies, known), leftOut }
  })
}
