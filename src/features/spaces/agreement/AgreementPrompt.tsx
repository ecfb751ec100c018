import { useEffect, useEffectEvent, useMemo, useState } from 'react'
import { accountsQuery } from '@/data/access/accounts'
import { recurringQuery, softDeleteRecurringTransaction } from '@/data/access/recurring'
import { spaceMembersQuery } from '@/data/access/spaces'
import { agreementCheckpoint } from '@/data/contributions/agreementCheckpoint'
import {
  agreementPromptFor,
  type LegacyTemplate,
  type AgreementPrompt as Question,
} from '@/data/contributions/agreementPrompt'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { localOwner } from '@/data/owner/owner'
import type { SpaceMemberRecord, SpaceRecord } from '@/data/schema/records'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import { showAlert } from '@/ui/layers/alert'
import { LayerSlot } from '@/ui/layers/layerTurn'
import { AgreementSheet } from './AgreementSheet'
import { isPostponed, postponedQuestions, postponeQuestions } from './marks'
import { answersInSaving } from './saveAnswer'
import { rowsOf, useAnswer } from './useAnswer'
import { useTurn } from './useTurn'

/**
 * Asks by itself what a shared budget wants to know of the user. Whoever has left it and comes back is
 * asked anew.
 */
export function AgreementPrompt({ space }: { space: SpaceRecord }) {
  const me = useStore(localOwner)
  const members = rowsOf(useScopedQuery(spaceMembersQuery, space.id))
  const mine = members?.find(({ userId, revokedAt }) => userId === me && revokedAt === null)
  return mine && <MemberPrompt key={mine.id} space={space} member={mine} />
}

/** `member` is the user's membership. */
function MemberPrompt({ space, member }: { space: SpaceRecord; member: SpaceMemberRecord }) {
  const due = useDueQuestion(member)
  // Its own answer may settle the question before all of it is saved.
  const [answering, setAnswering] = useState<Question | null>(null)
  const question = answering ?? due

  if (question?.kind === 'second-template') {
    const { legacy } = question
    return <SecondTemplate key={legacy.id} member={member} legacy={legacy} />
  }
  return (
    <LayerSlot>
      {question && question.kind !== 'none' && (
        <AgreementSheet
          key={question.kind}
          space={space}
          occasion={question.kind}
          onSaving={() => setAnswering(question)}
          onDone={() => {
            postponeAll(member)
            setAnswering(null)
          }}
          onClose={() => {
            postponeQuestions(member, question.kind)
            setAnswering(null)
          }}
        />
      )}
    </LayerSlot>
  )
}

const postponeAll = (member: SpaceMemberRecord): void =>
  postponeQuestions(member, 'ask', 'transition', 'pick-account', 'second-template')

/** The question that is open now; null for none, and for one put off. */
function useDueQuestion(member: SpaceMemberRecord): Question | null {
  const { spaceId } = member
  const isSynced = useStore(agreementCheckpoint)
  const isSaving = [...useStore(answersInSaving)].some((answer) => answer.spaceId === spaceId)
  const templates = rowsOf(useScopedQuery(recurringQuery.list, PERSONAL_SCOPE))
  const accounts = rowsOf(useScopedQuery(accountsQuery.list, { kind: 'space', spaceId }))
  const about = useMemo(
    () => ({ isSynced, isSaving, member, templates, accounts }),
    [isSynced, isSaving, member, templates, accounts],
  )
  // An answer that is half saved raises questions which the other half settles.
  const question: Question | null = useAnswer(about, async () => {
    if (isSaving) return null
    // While the sync begins anew, an open question stays open, with what was typed into it.
    return isSynced ? agreementPromptFor(spaceId) : question
  })
  useStore(postponedQuestions)
  return question && !isPostponed(member, question.kind) ? question : null
}

/** An older repeat contributes besides the agreement, so the month would be paid twice. */
function SecondTemplate({ member, legacy }: { member: SpaceMemberRecord; legacy: LegacyTemplate }) {
  const { t } = useTranslation()
  const isAsking = useTurn()
  const ask = useEffectEvent(() => {
    // Once is enough until the app is started again, however the question is closed.
    postponeAll(member)
    showAlert(t('space.agreement.secondTitle'), t('space.agreement.secondBody'), [
      { text: t('space.agreement.secondKeep'), style: 'cancel' },
      {
        text: t('space.agreement.secondDelete'),
        style: 'destructive',
        // If it fails, the next start asks again.
        onPress: () => softDeleteRecurringTransaction(legacy.id).catch(() => {}),
      },
    ])
  })
  useEffect(() => {
    if (isAsking) ask()
  }, [isAsking])
  return null
}
