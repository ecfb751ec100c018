import { useLocalSearchParams } from 'expo-router'
import { useState } from 'react'
import {
  contributionQuery,
  deleteContribution,
  setContributionNote,
} from '@/data/contributions/pairs'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import type { TransactionRecord } from '@/data/schema/records'
import { useTranslation } from '@/i18n'
import { useCloseScreen } from '@/shell/navigation/useCloseScreen'
import { OverlayScreen } from '@/shell/pages/OverlayScreen'
import { OverlayGone, OverlayState } from '@/shell/pages/OverlayState'
import { AppText, Button, Card, Field, Money } from '@/ui'
import { Buttons } from '@/ui/controls/Buttons'
import { useSaving } from '@/ui/fields/useSaving'
import { Box } from '@/ui/layer'
import { askBeforeLoss } from '@/ui/layers/askBeforeLoss'
import { AmountRow } from '@/ui/lists/AmountRow'
import { PageTitle } from '@/ui/page/headers'
import { ErrorText } from '@/ui/states/ErrorText'

/** One contribution, with as many of its two halves as the user may see. */
export function ContributionScreen() {
  const { id, author } = useLocalSearchParams<{ id: string; author?: string }>()
  const load = useScopedQuery(contributionQuery, id, author)
  const [opened, setOpened] = useState<readonly TransactionRecord[] | null>(null)
  // Deleted here, it is gone before the screen has closed.
  const [deleting, setDeleting] = useState(false)
  // What an earlier visit has left may be out of date, and saving would write it back.
  const found = load.status === 'ready' && !load.refreshing ? load.value : null
  if (found && found.length > 0 && !opened) setOpened(found)
  if (opened && (found?.length !== 0 || deleting)) {
    return <ContributionCard contributionId={id} halves={opened} onDeleting={setDeleting} />
  }
  if (load.status !== 'ready') return <OverlayState state={load} />
  return found && <OverlayGone />
}

type Deletion = {
  /** Comes right before the contribution is deleted; with false after a failure. */
  onDeleting: (deleting: boolean) => void
}

function ContributionCard({
  contributionId,
  halves,
  onDeleting,
}: Deletion & {
  contributionId: string
  halves: readonly TransactionRecord[]
}) {
  const { t } = useTranslation()
  return (
    <OverlayScreen>
      <Box testID="contribution-card" gap="$lg">
        <PageTitle>{t('space.contribution.title')}</PageTitle>
        {halves.map((half) => (
          <Half key={half.id} half={half} />
        ))}
        {/* Whoever sees both has given it. */}
        {halves.length === 2 && (
          <OwnContribution
            contributionId={contributionId}
            note={halves[0]?.note ?? ''}
            onDeleting={onDeleting}
          />
        )}
      </Box>
    </OverlayScreen>
  )
}

function Half({ half: { spaceId, amount, currency, type } }: { half: TransactionRecord }) {
  const { t } = useTranslation()
  const isShared = spaceId !== null
  return (
    <Card testID={`contribution-half-${isShared ? 'space' : 'personal'}`}>
      <AmountRow
        label={
          <AppText color="$textSecondary">
            {t(isShared ? 'space.entry' : 'space.segmentPersonal')}
          </AppText>
        }
      >
        <Money amount={amount} currency={currency} type={type} signed size="$moneyM" />
      </AmountRow>
    </Card>
  )
}

function OwnContribution({
  contributionId,
  note,
  onDeleting,
}: Deletion & {
  contributionId: string
  note: string
}) {
  const { t } = useTranslation()
  const close = useCloseScreen()
  const [typed, setTyped] = useState(note)
  const saving = useSaving<'end'>(close, t('form.saveFailed'))
  const save = () =>
    saving.save(() => setContributionNote(contributionId, typed.trim() || null), { place: 'end' })
  const remove = async () => {
    onDeleting(true)
    try {
      await deleteContribution(contributionId)
    } catch (failure) {
      onDeleting(false)
      throw failure
    }
  }
  const askToDelete = () =>
    askBeforeLoss(t('space.contribution.delete'), t('space.contribution.deleteConfirm'), {
      text: t('space.contribution.delete'),
      onPress: () => saving.save(remove, { place: 'end' }),
    })
  return (
    <>
      <AppText testID="contribution-card-fixed-hint" size="$bodyS" color="$textSecondary">
        {t('space.contribution.fixedHint')}
      </AppText>
      <Field
        testID="contribution-card-note"
        label={t('space.contribution.note')}
        value={typed}
        onChangeText={setTyped}
        onSubmitEditing={save}
      />
      <ErrorText testID="contribution-card-failed" text={saving.errorAt('end')} />
      <Buttons>
        <Button testID="contribution-card-save" onPress={save}>
          {t('space.contribution.save')}
        </Button>
        <Button testID="contribution-card-delete" variant="danger" onPress={askToDelete}>
          {t('space.contribution.delete')}
        </Button>
      </Buttons>
    </>
  )
}
