import { usePathname } from 'expo-router'
import { useState } from 'react'
import { saveErrorKey } from '@/data/access/errors'
import { softDeleteTransaction } from '@/data/access/transactions'
import { useTranslation } from '@/i18n'
import { useDiscardGuard } from '@/shell/leaving/useDiscardGuard'
import { closeScreen } from '@/shell/navigation/closeScreen'
import { AppText, Button, SegmentedControl } from '@/ui'
import { useSaving } from '@/ui/fields/useSaving'
import { Box } from '@/ui/layer'
import { showAlert } from '@/ui/layers/alert'
import { DockSpacer, ScreenScroll } from '@/ui/page/scroll'
import { ErrorText } from '@/ui/states/ErrorText'
import { BottomPanel } from './BottomPanel'
import { EntryPanel, panelTitle } from './EntryPanel'
import { EntryRows } from './EntryRows'
import type { Entry, Subject } from './entry'
import type { EntryData } from './reading'
import { ScopeChoice } from './ScopeChoice'
import { checkEntry, type Place, saveEntry } from './save'
import { useEntryForm } from './useEntryForm'
import type { useFormScope } from './useFormScope'
import { useReveal } from './useReveal'

const TYPES = ['expense', 'income', 'transfer'] as const

/** The form itself, once all that it reads is there. */
export function EntryScreen({
  subject,
  data,
  scope,
}: {
  subject: Subject
  data: EntryData
  scope: ReturnType<typeof useFormScope>
}) {
  const { t, locale } = useTranslation()
  const path = usePathname()
  const form = useEntryForm(subject, data, scope.picksAccount)
  const leave = useDiscardGuard(form.changed || scope.moved)
  const saving = useSaving<Place>(
    () => {
      leave()
      closeScreen(path)
    },
    (failure) => t(saveErrorKey(failure)),
  )
  const shownRow = form.panel === 'currency' ? 'amount' : form.panel
  const reveal = useReveal(shownRow)

  // What was found wrong may be so no longer after a change.
  const [judged, setJudged] = useState<Entry | null>(null)
  const errorAt = (place?: Place) => (judged === form.entry ? saving.errorAt(place) : undefined)

  function save() {
    setJudged(form.entry)
    const checked = checkEntry(form, subject, locale, t)
    if (!checked.ok) return saving.refuse(checked.text, checked.place)
    return saving.save(() => saveEntry(checked, form, subject, scope))
  }

  function askToDelete(id: string) {
    const remove = () =>
      saving.save(() => softDeleteTransaction(id), { failed: t('form.deleteFailed') })
    showAlert(t('form.deleteConfirmTitle'), t('form.deleteConfirmBody'), [
      { text: t('common.cancel'), style: 'cancel' },
      { text: t('form.delete'), style: 'destructive', onPress: remove },
    ])
  }

  return (
    <Box flex={1} bg="$background">
      <ScreenScroll {...reveal.scroll}>
        <Box ref={reveal.content} p="$lg" gap="$lg" style={{ paddingBottom: reveal.covered }}>
          <ScopeChoice subject={subject} formScope={scope} onChoose={scope.choose} />
          {subject.kind === 'occurrence' ? (
            <AppText testID="tx-occurrence-label" size="$label" color="$textSecondary">
              {t('recurring.confirmTitle', { type: t(`form.type.${form.entry.type}`) })}
            </AppText>
          ) : (
            <SegmentedControl
              items={TYPES.map((type) => ({
                value: type,
                label: t(`form.type.${type}`),
                testID: `type-${type}`,
              }))}
              value={form.entry.type}
              onChange={(type) => form.change({ type })}
            />
          )}
          <EntryRows form={form} errorAt={errorAt} shownRow={shownRow} shownRef={reveal.row} />
          <ErrorText testID="tx-form-error" text={errorAt()} />
          <Button testID="tx-save" onPress={save}>
            {t('form.save')}
          </Button>
          {subject.kind === 'edit' && (
            <Button variant="danger" onPress={() => askToDelete(subject.row.id)}>
              {t('form.delete')}
            </Button>
          )}
        </Box>
        <DockSpacer />
      </ScreenScroll>
      <BottomPanel
        open={form.panel !== null}
        title={form.panel ? panelTitle(form.panel, form, t) : ''}
        onClose={() => form.show(null)}
        onHeight={reveal.setCovered}
        fixedPlace={form.panel === 'amount'}
      >
        {form.panel && (
          <Box key={form.panel} px="$lg" paddingBottom="$lg" gap="$md">
            <EntryPanel panel={form.panel} form={form} accounts={data.accounts} errorAt={errorAt} />
          </Box>
        )}
      </BottomPanel>
    </Box>
  )
}
