/*
 * Shows the saved checks with the personal budget and personal categories, and opens one form to
 * create or change a check. Blocked checks and categories that aren't ready replace the whole
 * screen with a waiting view. A budget that isn't ready leaves the list in place but withholds the
 * create button and the form, as both need the main currency. A press on a card or on the button
 * only sets the edited state, from which the form is rendered.
 */
import { useState } from 'react'
import type { NotReady } from '@/data/live/loadState'
import { categoriesQuery } from '@/data/live/queries'
import type { QuickQueryRecord } from '@/data/schema/records'
import { useActiveScope } from '@/data/scope/activeScope'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { useCategories } from '@/data/seeding/useCategories'
import { localeOf, useToday, useTranslation } from '@/i18n'
import { AppText, Button, QueryState } from '@/ui'
import { Box, Row } from '@/ui/layer'
import { ScopeSwitcher } from '@/ui/ScopeSwitcher'
import { DockSpacer, TabScroll } from '@/ui/scroll'
import { Table } from '@/ui/Table'
import { useWideWeb } from '@/ui/useWideWeb'
import { QuickQueryCard } from './QuickQueryCard'
import { QuickQueryForm } from './QuickQueryForm'
import { QuickScreenSkeleton } from './quickSkeletons'
import { useBudget } from './useBudget'
import { useQuickQueries } from './useQuickQueries'

/** The tab of saved checks. They are personal, whatever budget the other tabs show. */
export function QuickScreen() {
  const { t, language } = useTranslation()
  const locale = localeOf(language)
  const wide = useWideWeb()
  // The active scope decides only whether the personal note appears; the data below is read with
  // the personal scope in either case.
  const inSpace = useActiveScope().kind === 'space'

  const budget = useBudget(useToday(), PERSONAL_SCOPE)
  const checks = useQuickQueries(budget)
  const categories = useCategories(() => categoriesQuery.active(PERSONAL_SCOPE))
  // Null means no form, 'new' an empty one, and a record the form filled from that check.
  const [edited, setEdited] = useState<QuickQueryRecord | 'new' | null>(null)

  // These returns stand after the hooks above, since React needs the same hooks in the same order
  // on each render.
  if (checks.status === 'blocked') return <Waiting state={checks.state} />
  if (categories.status !== 'ready') return <Waiting state={categories} />

  // Null here means that the currency isn't known yet, so whatever depends on it must test for
  // null first.
  const mainCurrency = budget.status === 'ready' ? budget.mainCurrency : null
  const any = checks.items.length > 0
  // An empty list takes the stacked layout even on a wide screen, because a table without rows
  // would leave no place for the empty text.
  const table = wide && any

  const cards = checks.items.map((item) => (
    <QuickQueryCard
      key={item.query.id}
      item={item}
      locale={locale}
      layout={table ? 'row' : 'card'}
      onPress={() => setEdited(item.query)}
    />
  ))
  // False without a main currency; the empty state relies on this to put the "not computed" text
  // in the button's place.
  const createButton = mainCurrency !== null && (
    <Button
      testID={any ? 'quick-create' : 'quick-create-empty'}
      density={wide ? 'dense' : 'regular'}
      onPress={() => setEdited('new')}
    >
      {t('quick.createTitle')}
    </Button>
  )
  const intro = (
    <AppText testID="quick-intro" size="$bodyS" color="$textSecondary" flexShrink={1}>
      {t('quick.intro')}
    </AppText>
  )
  const personalNote = inSpace && (
    <AppText testID="quick-personal-only" size="$bodyS" color="$textSecondary">
      {t('quick.personalOnly')}
    </AppText>
  )

  return (
    <TabScroll wide={wide}>
      {table ? (
        <Box testID="quick-wide-parts" p="$lg" gap="$lg">
          <Row testID="quick-toolbar" flexWrap="wrap" alignItems="center" gap="$lg">
            <ScopeSwitcher compact />
            <Box flex={1}>{intro}</Box>
            {createButton}
          </Row>
          {personalNote}
          <Table testID="quick-table">{cards}</Table>
        </Box>
      ) : (
        <Box p="$lg" gap="$md">
          <ScopeSwitcher compact={wide} />
          {personalNote}
          {any ? (
            <>
              {intro}
              {cards}
              {createButton}
            </>
          ) : (
            <Box alignItems="center" gap="$lg" py="$xxxxl">
              <AppText color="$textSecondary">{t('quick.empty')}</AppText>
              {createButton || (
                <AppText size="$bodyS" color="$textSecondary">
                  {t('state.notComputed')}
                </AppText>
              )}
            </Box>
          )}
        </Box>
      )}
      {edited && mainCurrency !== null && (
        <QuickQueryForm
          existing={edited === 'new' ? undefined : edited}
          categories={categories.rows.filter(({ type }) => type === 'expense')}
          mainCurrency={mainCurrency}
          locale={locale}
          onClose={() => setEdited(null)}
        />
      )}
      <DockSpacer />
    </TabScroll>
  )
}

/**
 * Only loading gets the skeleton, with the scope switcher still usable above it; other states go
 * to the general state view.
 */
function Waiting({ state }: { state: NotReady }) {
  const wide = useWideWeb()
  if (state.status !== 'loading') return <QueryState state={state} />
  return (
    <TabScroll wide={wide}>
      <Box p="$lg" gap="$md">
        <ScopeSwitcher compact={wide} />
        <QuickScreenSkeleton />
      </Box>
    </TabScroll>
  )
}
