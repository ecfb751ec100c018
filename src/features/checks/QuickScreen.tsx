import { useState } from 'react'
import { categoriesQuery } from '@/data/access/categories'
import { useBudget } from '@/data/budget/useBudget'
import type { NotReady } from '@/data/live/loadState'
import type { QuickQueryRecord } from '@/data/schema/records'
import { useActiveScope } from '@/data/scope/activeScope'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { useCategories } from '@/data/seeding/useCategories'
import { localeOf, useLanguage, useToday, useTranslation } from '@/i18n'
import { AppText, Button, QueryState } from '@/ui'
import { Box, Row } from '@/ui/layer'
import { Table } from '@/ui/lists/Table'
import { DockSpacer, TabScroll } from '@/ui/page/scroll'
import { ScopeSwitcher } from '@/ui/scope/ScopeSwitcher'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { QuickQueryCard } from './QuickQueryCard'
import { QuickQueryForm } from './QuickQueryForm'
import type { QuickQueryItem } from './quickAnswers'
import { QuickScreenSkeleton } from './quickSkeletons'
import { useQuickQueries } from './useQuickQueries'

/** The tab of saved checks. They are personal, whatever budget the other tabs show. */
export function QuickScreen() {
  const wide = useWideWeb()
  const locale = localeOf(useLanguage())
  const budget = useBudget(useToday(), PERSONAL_SCOPE)
  const checks = useQuickQueries(budget)
  const categories = useCategories(() => categoriesQuery.active(PERSONAL_SCOPE))
  const [edited, setEdited] = useState<QuickQueryRecord | 'new' | null>(null)

  if (checks.status === 'blocked') return <Waiting state={checks.state} />
  if (categories.status !== 'ready') return <Waiting state={categories} />

  const { items } = checks
  // Without a main currency there is nothing to ask in.
  const mainCurrency = budget.status === 'ready' ? budget.mainCurrency : null
  const onCreate = mainCurrency === null ? null : () => setEdited('new')
  return (
    <TabScroll wide={wide}>
      {items.length === 0 ? (
        <NoChecks onCreate={onCreate} />
      ) : wide ? (
        <CheckTable items={items} onEdit={setEdited} onCreate={onCreate} />
      ) : (
        <CheckList items={items} onEdit={setEdited} onCreate={onCreate} />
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

function Waiting({ state }: { state: NotReady }) {
  const wide = useWideWeb()
  if (state.status !== 'loading') return <QueryState state={state} />
  return (
    <TabScroll wide={wide}>
      <Box p="$lg" gap="$md">
        <ScopeSwitcher compact={wide} />
        <PersonalNote />
        <Intro />
        <QuickScreenSkeleton />
      </Box>
    </TabScroll>
  )
}

type Creation = { onCreate: (() => void) | null }

function NoChecks({ onCreate }: Creation) {
  const { t } = useTranslation()
  const wide = useWideWeb()
  return (
    <Box p="$lg" gap="$md">
      <ScopeSwitcher compact={wide} />
      <PersonalNote />
      <Box alignItems="center" gap="$lg" py="$xxxxl">
        <AppText color="$textSecondary">{t('quick.empty')}</AppText>
        {onCreate ? (
          <Button
            testID="quick-create-empty"
            density={wide ? 'dense' : 'regular'}
            onPress={onCreate}
          >
            {t('quick.createTitle')}
          </Button>
        ) : (
          <AppText size="$bodyS" color="$textSecondary">
            {t('state.notComputed')}
          </AppText>
        )}
      </Box>
    </Box>
  )
}

type Checks = Creation & {
  items: readonly QuickQueryItem[]
  onEdit: (query: QuickQueryRecord) => void
}

function CheckList({ items, onEdit, onCreate }: Checks) {
  const { t, language } = useTranslation()
  return (
    <Box p="$lg" gap="$md">
      <ScopeSwitcher />
      <PersonalNote />
      <Intro />
      {items.map((item) => (
        <QuickQueryCard
          key={item.query.id}
          item={item}
          locale={localeOf(language)}
          onPress={() => onEdit(item.query)}
        />
      ))}
      {onCreate && (
        <Button testID="quick-create" onPress={onCreate}>
          {t('quick.createTitle')}
        </Button>
      )}
    </Box>
  )
}

function CheckTable({ items, onEdit, onCreate }: Checks) {
  const { t, language } = useTranslation()
  return (
    <Box testID="quick-wide-parts" p="$lg" gap="$lg">
      <Row testID="quick-toolbar" flexWrap="wrap" alignItems="center" gap="$lg">
        <ScopeSwitcher compact />
        <Box flex={1}>
          <Intro />
        </Box>
        {onCreate && (
          <Button testID="quick-create" density="dense" onPress={onCreate}>
            {t('quick.createTitle')}
          </Button>
        )}
      </Row>
      <PersonalNote />
      <Table testID="quick-table">
        {items.map((item) => (
          <QuickQueryCard
            key={item.query.id}
            item={item}
            locale={localeOf(language)}
            layout="row"
            onPress={() => onEdit(item.query)}
          />
        ))}
      </Table>
    </Box>
  )
}

function Intro() {
  const { t } = useTranslation()
  return (
    <AppText testID="quick-intro" size="$bodyS" color="$textSecondary">
      {t('quick.intro')}
    </AppText>
  )
}

/** Tells whose budget answers while the other tabs show a shared one. */
function PersonalNote() {
  const { t } = useTranslation()
  if (useActiveScope().kind !== 'space') return null
  return (
    <AppText testID="quick-personal-only" size="$bodyS" color="$textSecondary">
      {t('quick.personalOnly')}
    </AppText>
  )
}
