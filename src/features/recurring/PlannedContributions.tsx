import { contributionAgreementState, nextAgreementPeriodStart } from '@/core'
import { spaceMembersQuery } from '@/data/access/spaces'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { localOwner } from '@/data/owner/owner'
import type { SpaceMemberRecord } from '@/data/schema/records'
import { localDayOf, useDateFormatPrefs, useToday, useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import { AppText, Card, ListRow } from '@/ui'
import { RowDivider } from '@/ui/lists/DayList'
import { agreementLineText } from '../spaces/agreement/lineText'
import { nextRunText } from './rowText'

/** What each member of a shared budget puts in every month, and when next. */
export function PlannedContributions({ spaceId }: { spaceId: string }) {
  const { t } = useTranslation()
  const me = useStore(localOwner)
  const load = useScopedQuery(spaceMembersQuery, spaceId)
  const members = load.status === 'ready' ? currentMembers(load.value, me) : []
  if (members.length === 0) return null
  return (
    <Card testID="recurring-planned-contributions">
      <AppText
        size="$label"
        color="$transferText"
        paddingBottom="$sm"
        role="heading"
        aria-level={2}
      >
        {t('recurring.planned.title')}
      </AppText>
      {members.map((member) => (
        <Planned key={member.id} member={member} isMe={member.userId === me} />
      ))}
    </Card>
  )
}

/** Those who still belong to the budget, the user first. */
const currentMembers = (
  members: readonly SpaceMemberRecord[],
  me: string | null,
): SpaceMemberRecord[] =>
  members
    .filter(({ revokedAt }) => revokedAt === null)
    .sort(
      (a, b) =>
        Number(b.userId === me) - Number(a.userId === me) ||
        a.displayName.localeCompare(b.displayName),
    )

function Planned({ member, isMe }: { member: SpaceMemberRecord; isMe: boolean }) {
  const { t, locale } = useTranslation()
  const prefs = useDateFormatPrefs()
  const today = useToday()
  const pays = contributionAgreementState(member).kind === 'amount'
  const next = nextAgreementPeriodStart(localDayOf(today))
  return (
    <>
      <RowDivider />
      <ListRow
        testID={`recurring-planned-${member.userId}`}
        title={isMe ? `${member.displayName} (${t('space.you')})` : member.displayName}
        subtitle={
          pays ? t('recurring.planned.next', { date: nextRunText(next, today, prefs) }) : undefined
        }
        // Beside a large amount the date has little room.
        subtitleLines={2}
        right={
          <AppText family="$mono" color={pays ? '$color' : '$textSecondary'}>
            {agreementLineText(member, t, locale)}
          </AppText>
        }
      />
    </>
  )
}
