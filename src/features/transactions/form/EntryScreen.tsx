import { useRef } from 'react'
import type { View } from 'react-native'
import { useTranslation } from '@/i18n'
import { openNewAccountIn } from '@/shell/navigation/accounts'
import { useFormExit } from '@/shell/pages/FormScreen'
import { OverlayScreenHeader, overlayHeaderShown } from '@/shell/pages/overlays'
import { AppText, Button, SegmentedControl } from '@/ui'
import { HOLD_FOCUS } from '@/ui/a11y/keyboardFocus'
import { Buttons } from '@/ui/controls/Buttons'
import { Box } from '@/ui/layer'
import { askBeforeLoss } from '@/ui/layers/askBeforeLoss'
import { DockSpacer, ScreenScroll } from '@/ui/page/scroll'
import { ErrorText } from '@/ui/states/ErrorText'
import { ExcludedRowsNote } from '@/ui/states/ExcludedRowsNote'
import { webStyle } from '@/ui/theme/webStyle'
import { BottomPanel } from './BottomPanel'
import { EntryPanel, panelTitle } from './EntryPanel'
import { EntryRows } from './EntryRows'
import type { Subject } from './entry'
import type { EntryData } from './reading'
import { ScopeChoice } from './ScopeChoice'
import { useEntryForm } from './useEntryForm'
import { useEntrySave } from './useEntrySave'
import type { useFormScope } from './useFormScope'
import { useReveal } from './useReveal'

const TYPES = ['expense', 'income', 'transfer'] as const

/** The form itself, once all that it reads is there. */
export function EntryScreen({
  subject,
  data,
  damagedAccounts,
  scope,
  onRemove,
}: {
  subject: Subject
  data: EntryData
  /** How many accounts of the scope can't be chosen, or found by the entries they have. */
  damagedAccounts: number
  scope: ReturnType<typeof useFormScope>
  /** Told right before the edited transaction leaves its budget. */
  onRemove: () => void
}) {
  const { t } = useTranslation()
  // A saved transaction keeps its type; of a move the form says so when it is saved.
  const fixedType = subject.kind === 'edit' && !scope.moved ? subject.row.type : null
  const form = useEntryForm(subject, data, { picksAccount: scope.picksAccount, fixedType })
  const exit = useFormExit(form.changed || scope.moved)
  const { save, remove, busy, errorAt } = useEntrySave(form, scope, exit, onRemove)
  const shownRow = form.panel === 'currency' ? 'amount' : form.panel
  const reveal = useReveal(shownRow)

  const saveButton = useRef<View>(null)

  /** Back in the form, the only account is chosen already. */
  function createAccount() {
    form.show(null)
    openNewAccountIn(scope.scope)
  }

  function askToDelete(id: string) {
    askBeforeLoss(t('form.deleteConfirmTitle'), t('form.deleteConfirmBody'), {
      text: t('form.delete'),
      onPress: () => remove(id),
    })
  }

  return (
    // Cut off at its edges, as a browser would scroll to a field in a panel that is still on its way up.
    <Box flex={1} bg="$background" style={webStyle({ contain: 'paint' })}>
      {!overlayHeaderShown && <OverlayScreenHeader variant="close" />}
      {/* The keyboard serves the panel alone, which stands above it and leaves room for both. */}
      <ScreenScroll automaticallyAdjustKeyboardInsets={false} {...reveal.scroll}>
        <Box ref={reveal.content} p="$lg" gap="$lg" style={{ paddingBottom: reveal.covered }}>
          {/* While the keypad is open, Enter still means Done. */}
          <Box gap="$lg" {...HOLD_FOCUS}>
            <ScopeChoice subject={subject} formScope={scope} onChoose={scope.choose} />
            {subject.kind === 'occurrence' ? (
              <AppText testID="tx-occurrence-label" size="$label" color="$textSecondary">
                {t('recurring.confirmTitle', { type: t(`form.type.${form.entry.type}`) })}
              </AppText>
            ) : fixedType ? (
              <AppText testID={`type-${fixedType}`} size="$titleS">
                {t(`form.type.${fixedType}`)}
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
          </Box>
          <EntryRows form={form} errorAt={errorAt} shownRow={shownRow} shownRef={reveal.row} />
          {!form.account && <ExcludedRowsNote count={damagedAccounts} />}
          <ErrorText testID="tx-form-error" text={errorAt()} />
          <Buttons>
            <Button ref={saveButton} testID="tx-save" busy={busy} onPress={save}>
              {t('form.save')}
            </Button>
            {subject.kind === 'edit' && (
              <Button variant="danger" onPress={() => askToDelete(subject.row.id)}>
                {t('form.delete')}
              </Button>
            )}
          </Buttons>
        </Box>
        <DockSpacer />
      </ScreenScroll>
      <BottomPanel
        open={form.panel !== null}
        title={form.panel ? panelTitle(form.panel, form, t) : ''}
        onClose={() => form.show(null)}
        onHeight={reveal.setCovered}
        fixedPlace={form.panel === 'amount'}
        next={saveButton}
      >
        {form.panel && (
          <EntryPanel
            key={form.panel}
            panel={form.panel}
            form={form}
            accounts={data.accounts}
            onCreateAccount={createAccount}
            errorAt={errorAt}
          />
        )}
      </BottomPanel>
    </Box>
  )
}
