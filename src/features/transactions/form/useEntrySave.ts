import { useRef, useState } from 'react'
import { saveErrorKey } from '@/data/access/errors'
import { softDeleteTransaction } from '@/data/access/transactions'
import { sameScope } from '@/data/scope/scope'
import { useTranslation } from '@/i18n'
import type { useFormExit } from '@/shell/pages/FormScreen'
import { useRefusal } from '@/ui/fields/useRefusal'
import { useSaving } from '@/ui/fields/useSaving'
import { type Checked, checkEntry, type Place, type Refusal, saveEntry } from './save'
import type { EntryForm } from './useEntryForm'
import type { FormScope } from './useFormScope'

/** Saves or deletes what a form holds, and tells what stands in the way. */
export function useEntrySave(
  form: EntryForm,
  scope: FormScope,
  exit: ReturnType<typeof useFormExit>,
  /** Told right before the transaction leaves its budget. */
  onRemove: () => void,
) {
  const { t } = useTranslation()
  const saving = useSaving<Place>(exit.close, (failure) => t(saveErrorKey(failure)))
  const [busy, setBusy] = useState(false)
  // What a save is about.
  const asked = { entry: form.entry, scope: scope.scope }
  const latest = useRef(asked)
  latest.current = asked

  // What was found wrong is told for as long as it is.
  const { refusal, refuse, forget } = useRefusal<Refusal>()
  const check = () => checkEntry(form, t)
  const stands = refusal !== null && isSameRefusal(refusal, check())

  /** The rates to save at. One that is missing is asked for once more, which may take a while. */
  async function ratesToSave() {
    const checked = check()
    if (checked.ok || !checked.lacksRate) return form.rates
    setBusy(true)
    const rates = await form.lookUpRates().finally(() => setBusy(false))
    // By then the user may have left, or thought better of it or of the budget.
    const stays = await exit.stays()
    const { entry, scope: chosen } = latest.current
    const stands = entry === asked.entry && sameScope(chosen, asked.scope)
    return stays && stands ? rates : null
  }

  async function save(): Promise<void> {
    // A rate of their own that the user has typed is a part of what they save.
    if (form.panel === 'customRate' && !(await form.ownRate.current?.settle())) return
    const rates = await ratesToSave()
    if (!rates) return
    const checked = checkEntry(form.readAt(rates), t)
    saving.forget()
    if (!checked.ok) return refuse(checked)
    forget()
    if (scope.moved) onRemove()
    return saving.save(() =>
      saveEntry(checked, scope, (row) => checkEntry(form.readAt(rates, row), t)),
    )
  }

  function remove(id: string): Promise<void> {
    const write = () => {
      onRemove()
      return softDeleteTransaction(id)
    }
    return saving.save(write, { failed: t('form.deleteFailed') })
  }

  return {
    save,
    remove,
    /** A rate is being looked up for a save. */
    busy,
    errorAt: (place: Place = 'form') =>
      stands && refusal.place === place ? refusal.text : saving.errorAt(place),
  }
}

const isSameRefusal = (refusal: Refusal, now: Checked | Refusal): boolean =>
  !now.ok && now.place === refusal.place && now.text === refusal.text
