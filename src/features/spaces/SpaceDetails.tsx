import { type ReactNode, useState } from 'react'
import { renameSpaceSchema, SPACE_MAX_MEMBERS, SPACE_NAME_MAX } from '@/core'
import { localOwner } from '@/data/owner/owner'
import type { SpaceMemberRecord, SpaceRecord } from '@/data/schema/records'
import { useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import {
  createInvite,
  isAuthenticated,
  leaveSpace,
  renameSpace,
  revokeInvites,
  revokeMember,
} from '@/services'
import { openLogin } from '@/shell/navigation/auth'
import { openContribute } from '@/shell/navigation/space'
import { offerPush } from '@/shell/pushOffer'
import { AppText, Button, Card, Field, ListRow, SectionHeader } from '@/ui'
import { pressA11y } from '@/ui/a11y/pressA11y'
import { Buttons } from '@/ui/controls/Buttons'
import { useRefusal } from '@/ui/fields/useRefusal'
import { Box, Press } from '@/ui/layer'
import { askBeforeLoss } from '@/ui/layers/askBeforeLoss'
import { LayerSlot } from '@/ui/layers/layerTurn'
import { PageTitle } from '@/ui/page/headers'
import { useKeyboardMargin } from '@/ui/page/keyboard'
import { DockSpacer, ScreenScroll } from '@/ui/page/scroll'
import { useSyncRefreshControl } from '@/ui/page/useSyncRefreshControl'
import { useWhenInFront } from '@/ui/page/useWhenInFront'
import { ErrorText } from '@/ui/states/ErrorText'
import { useWebDense } from '@/ui/theme/wide'
import { AgreementPrompt } from './agreement/AgreementPrompt'
import { AgreementSheet } from './agreement/AgreementSheet'
import { agreementLineText } from './agreement/lineText'
import { type Invite, InviteSheet } from './InviteSheet'
import { SpaceDelete } from './SpaceDelete'
import { spaceRefusalKey } from './spaceRefusal'

/** Runs a change that the service decides on; what it did comes back by sync. */
type Run = (action: () => Promise<unknown>) => Promise<void>

/** The shared budget with its members, and all that can be done to it. */
export function SpaceDetails({
  space,
  members,
}: {
  space: SpaceRecord
  members: readonly SpaceMemberRecord[]
}) {
  const { t } = useTranslation()
  const me = useStore(localOwner)
  const isOwner = space.ownerUserId === me
  const dense = useWebDense()
  const [invite, setInvite] = useState<Invite | null>(null)
  const [isAgreeing, setAgreeing] = useState(false)
  const [isDeleting, setDeleting] = useState(false)
  const canInvite = isOwner && members.length < SPACE_MAX_MEMBERS

  const whenInFront = useWhenInFront()
  const { refusal, refuse, forget } = useRefusal<string>()
  // An answer may take long, and must not keep the user from the next action.
  const run: Run = async (action) => {
    if (!isAuthenticated()) return openLogin()
    forget()
    await action().catch((failure) => refuse(t(spaceRefusalKey(failure))))
  }
  const agreed = () => setAgreeing(false)

  return (
    <ScreenScroll
      bg="$background"
      style={{ marginBottom: useKeyboardMargin() }}
      refreshControl={useSyncRefreshControl()}
    >
      <Box testID={isOwner ? 'space-owner' : 'space-member'} p="$lg" gap="$lg">
        {isOwner ? <SpaceName space={space} run={run} /> : <PageTitle>{space.name}</PageTitle>}
        <AppText color="$textSecondary">
          {t('space.currencyLabel', { currency: space.currency })}
        </AppText>
        <Button
          testID="space-contribute"
          alignSelf={dense ? 'flex-start' : undefined}
          onPress={openContribute}
        >
          {t('space.contribute')}
        </Button>
        <Card>
          <SectionHeader title={t('space.members')} />
          {members.map((member) => (
            <Member
              key={member.id}
              member={member}
              {...(member.userId === me
                ? { onPress: () => setAgreeing(true) }
                : isOwner && { right: <Revoke member={member} space={space} run={run} /> })}
            />
          ))}
        </Card>
        {(canInvite || !isDeleting) && (
          <Buttons>
            {canInvite && (
              <Button
                testID="space-invite"
                variant="tonal"
                onPress={() =>
                  run(async () => {
                    const created = await createInvite(space.id)
                    whenInFront(() => setInvite(created))
                  })
                }
              >
                {t('space.invite')}
              </Button>
            )}
            {isOwner && !isDeleting && (
              <Button testID="space-delete-open" variant="danger" onPress={() => setDeleting(true)}>
                {t('deletion.space.action')}
              </Button>
            )}
            {!isOwner && <Leave space={space} run={run} />}
          </Buttons>
        )}
        {isDeleting && (
          <SpaceDelete space={space} onDelete={run} onCancel={() => setDeleting(false)} />
        )}
        <ErrorText testID="space-refusal" text={refusal} />
      </Box>
      <LayerSlot>
        {isAgreeing && (
          <AgreementSheet space={space} occasion="edit" onDone={agreed} onClose={agreed} />
        )}
      </LayerSlot>
      {/* One sheet at a time. */}
      {!isAgreeing && !invite && <AgreementPrompt space={space} />}
      <LayerSlot>
        {invite && (
          <InviteSheet
            invite={invite}
            refusal={refusal}
            onRevoke={() =>
              run(async () => {
                await revokeInvites(space.id)
                setInvite(null)
              })
            }
            onClose={() => {
              setInvite(null)
              void offerPush('shared', t)
            }}
          />
        )}
      </LayerSlot>
      <DockSpacer />
    </ScreenScroll>
  )
}

/** The name, as the owner may change it. */
function SpaceName({ space, run }: { space: SpaceRecord; run: Run }) {
  const { t } = useTranslation()
  const [typed, setTyped] = useState<string | null>(null)
  // Once the change has arrived, later ones of other devices show again.
  if (typed === space.name) setTyped(null)
  const renamed = renameSpaceSchema.safeParse({ name: typed ?? space.name })
  const name = renamed.success && renamed.data.name !== space.name ? renamed.data.name : null
  const save = () => {
    if (name === null) return undefined
    setTyped(name)
    return run(() => renameSpace(space.id, name))
  }
  return (
    <>
      <Field
        testID="space-rename"
        label={t('space.form.name')}
        maxLength={SPACE_NAME_MAX}
        value={typed ?? space.name}
        onChangeText={setTyped}
        onSubmitEditing={save}
      />
      {name !== null && (
        <Buttons>
          <Button testID="space-rename-save" onPress={save}>
            {t('space.contribution.save')}
          </Button>
        </Buttons>
      )}
    </>
  )
}

/** A member with what they put in; the user's own row leads to changing that. */
function Member({
  member,
  onPress,
  right,
}: {
  member: SpaceMemberRecord
  onPress?: () => void
  right?: ReactNode
}) {
  const { t, locale } = useTranslation()
  const line = agreementLineText(member, t, locale)
  return (
    <ListRow
      testID={`space-member-${member.userId}`}
      title={onPress ? `${member.displayName} (${t('space.you')})` : member.displayName}
      subtitle={member.role === 'owner' ? `${t('space.owner')} · ${line}` : line}
      onPress={onPress}
      right={right}
    />
  )
}

type MemberAction = { space: SpaceRecord; run: Run }

function Revoke({ member, space, run }: MemberAction & { member: SpaceMemberRecord }) {
  const { t } = useTranslation()
  const dense = useWebDense()
  const { userId, displayName: name } = member
  const ask = () =>
    askBeforeLoss(t('space.revokeTitle', { name }), t('space.revokeBody', { name }), {
      text: t('space.revoke'),
      onPress: () => run(() => revokeMember(space.id, userId)),
    })
  return (
    <Press testID={`space-revoke-${userId}`} hitSlop={12} onPress={ask} {...pressA11y(ask)}>
      <AppText size={dense ? '$bodyS' : '$body'} color="$dangerText">
        {t('space.revoke')}
      </AppText>
    </Press>
  )
}

function Leave({ space, run }: MemberAction) {
  const { t } = useTranslation()
  const ask = () =>
    askBeforeLoss(t('space.leave'), t('space.leaveConfirm', { space: space.name }), {
      text: t('space.leave'),
      onPress: () => run(() => leaveSpace(space.id)),
    })
  return (
    <Button testID="space-leave" variant="danger" onPress={ask}>
      {t('space.leave')}
    </Button>
  )
}
