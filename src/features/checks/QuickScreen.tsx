import Zap from 'lucide-react-native/icons/zap'
import { type ComponentProps, useState } from 'react'
import { useBudget } from '@/data/budget/useBudget'
import { all, leftOutOf } from '@/data/live/load'
import { useMainCurrency } from '@/data/rates/useMainCurrency'
import type { QuickQueryRecord } from '@/data/schema/records'
import { activeScope, PERSONAL_SCOPE } from '@/data/scope/scope'
import { useCategories } from '@/data/seeding/useCategories'
import { useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import { AppText, Button, Card } from '@/ui'
import { Box } from '@/ui/layer'
import { LayerSlot } from '@/ui/layers/layerTurn'
import { MissingPart } from '@/ui/lists/MissingPart'
import { Table } from '@/ui/lists/Table'
import { Tile } from '@/ui/lists/Tile'
import { ScopeScreen } from '@/ui/scope/ScopeScreen'
import { useSpaceView } from '@/ui/scope/useSpaceView'
import { ExcludedRowsNote } from '@/ui/states/ExcludedRowsNote'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { AnswersNote } from './AnswersNote'
import { QuickQueryCard } from './QuickQueryCard'
import { QuickQueryForm } from './QuickQueryForm'
import type { QuickQueryItem } from './quickAnswers'
import { QuickScreenSkeleton } from './quickSkeletons'
import { useQuickQueries } from './useQuickQueries'

type CheckSheet = Pick<
  ComponentProps<typeof QuickQueryForm>,
  'existing' | 'categories' | 'mainCurrency'
>

/** The tab of saved checks. They are personal, whatever budget the other tabs show. */
export function QuickScreen() {
  const budget = useBudget(PERSONAL_SCOPE)
  const checks = useQuickQueries(budget)
  const categories = useCategories(PERSONAL_SCOPE)
  const load = all(checks, categories)
  const hasChecks = load.status === 'ready' && load.value[0].length > 0
  const wide = useWideWeb()

  // The sheet keeps what it was opened with: when a month begins, the screen waits for its figures.
  const [sheet, setSheet] = useState<CheckSheet | null>(null)
  const form = all(categories, useMainCurrency(PERSONAL_SCOPE))
  const edit = (existing?: QuickQueryRecord) => {
    if (form.status !== 'ready') return
    const [every, mainCurrency] = form.value
    setSheet({ existing, categories: every.filter(({ type }) => type === 'expense'), mainCurrency })
  }
  // Without a main currency there is nothing to ask in.
  const create = form.status === 'ready' ? () => edit() : null
  const isGone = ({ existing }: CheckSheet) =>
    existing !== undefined &&
    checks.status === 'ready' &&
    checks.value.every(({ query }) => query.id !== existing.id)
  return (
    <>
      <ScopeScreen
        name="quick"
        personal
        view={useSpaceView()}
        load={load}
        actions={wide && hasChecks && <Toolbar onCreate={create} />}
        skeleton={
          <>
            <PersonalNote />
            <Intro />
            <QuickScreenSkeleton />
          </>
        }
      >
        {([items]) => (
          <>
            <PersonalNote />
            <ExcludedRowsNote count={leftOutOf(checks)} />
            <MissingPart load={budget} />
            {items.length === 0 ? (
              <NoChecks onCreate={create} />
            ) : (
              <Checks items={items} onEdit={edit} onCreate={create} />
            )}
          </>
        )}
      </ScopeScreen>
      <LayerSlot>
        {sheet && <QuickQueryForm {...sheet} gone={isGone(sheet)} onClose={() => setSheet(null)} />}
      </LayerSlot>
    </>
  )
}

type Creation = { onCreate: (() => void) | null }

function NoChecks({ onCreate }: Creation) {
  const { t } = useTranslation()
  return (
    <Card alignItems="center" gap="$md" py="$xxxl">
      <Tile icon={Zap} />
      <AppText size="$titleM" family="$heading" role="heading" textAlign="center">
        {t('quick.empty')}
      </AppText>
      <Box maxW={360}>
        <AppText color="$textSecondary" textAlign="center">
          {t('quick.intro')}
        </AppText>
      </Box>
      {onCreate ? (
        <Button testID="quick-create-empty" density="regular" onPress={onCreate}>
          {t('quick.createTitle')}
        </Button>
      ) : (
        <AppText size="$bodyS" color="$textSecondary">
          {t('state.notComputed')}
        </AppText>
      )}
    </Card>
  )
}

/** Cards below one another on phones, a table in the wide layout. */
function Checks({
  items,
  onEdit,
  onCreate,
}: Creation & {
  items: readonly QuickQueryItem[]
  onEdit: (query: QuickQueryRecord) => void
}) {
  const { t } = useTranslation()
  const wide = useWideWeb()
  const checks = items.map((item) => (
    <QuickQueryCard
      key={item.query.id}
      item={item}
      layout={wide ? 'row' : 'card'}
      onPress={() => onEdit(item.query)}
    />
  ))
  const note = <AnswersNote items={items} />
  if (wide) {
    return (
      <>
        {note}
        <Table testID="quick-table">{checks}</Table>
      </>
    )
  }
  return (
    <>
      <Intro />
      {note}
      {checks}
      {onCreate && (
        <Button testID="quick-create" onPress={onCreate}>
          {t('quick.createTitle')}
        </Button>
      )}
    </>
  )
}

/** What the wide layout has above the table. */
function Toolbar({ onCreate }: Creation) {
  const { t } = useTranslation()
  return (
    <>
      <Box flex={1}>
        <Intro />
      </Box>
      {onCreate && (
        <Button testID="quick-create" density="dense" onPress={onCreate}>
          {t('quick.createTitle')}
        </Button>
      )}
    </>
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
  if (useStore(activeScope).kind !== 'space') return null
  return (
    <AppText testID="quick-personal-only" size="$bodyS" color="$textSecondary">
      {t('quick.personalOnly')}
    </AppText>
  )
}
