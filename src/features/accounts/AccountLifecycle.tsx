import { useState } from 'react'
import { archiveAccount, planAccountArchive, unarchiveAccount } from '@/data/access/accountArchive'
import {
  type AccountDeletion,
  AccountDeletionPlanChangedError,
  deleteAccount,
  planAccountDeletion,
} from '@/data/access/accountDeletion'
import { myLiveSpaceId } from '@/data/access/rules'
import type { AccountRecord } from '@/data/schema/records'
import { type PlainMessageKey, useTranslation } from '@/i18n'
import { useGone } from '@/platform/useGone'
import { AppText, Button } from '@/ui'
import { Buttons } from '@/ui/controls/Buttons'
import { Box } from '@/ui/layer'
import { useConfirm } from '@/ui/layers/useConfirm'
import { LiveNotice } from '@/ui/states/LiveNotice'
import { archiveText, blockedText, deleteButtonText, deletionText } from './accountTexts'

/** Archives, restores and deletes an account, each after the user knows what that changes. */
export function AccountLifecycle({
  account,
  onDeleting,
  onDeleted,
}: {
  account: AccountRecord
  /** Comes first, since the live row is gone before `onDeleted`; with null after a failure. */
  onDeleting: ((account: AccountRecord | null) => void) | undefined
  onDeleted: () => void
}) {
  const { t, locale } = useTranslation()
  const ask = useConfirm()
  const gone = useGone()
  const [error, setError] = useState<PlainMessageKey | null>(null)
  const { id, name, archived } = account

  /** Runs one step; a failure is told below the buttons. */
  const attempt = async (failed: PlainMessageKey, step: () => Promise<void>) => {
    try {
      await step()
    } catch {
      setError(failed)
    }
  }

  const askToArchive = () => {
    setError(null)
    return attempt('accounts.archiveFailed', async () => {
      const plan = await planAccountArchive(id)
      ask({
        testID: 'account-archive-confirm',
        title: t('accounts.archiveTitle', { name }),
        message: archiveText(plan, t),
        buttons: [
          { text: t('common.cancel'), tone: 'tonal', role: 'cancel' },
          {
            text: t('accounts.archive'),
            tone: 'primary',
            onPress: () => attempt('accounts.archiveFailed', () => archiveAccount(id)),
          },
        ],
      })
    })
  }

  const restore = () => {
    setError(null)
    return attempt('accounts.archiveFailed', () => unarchiveAccount(id))
  }

  const askToDelete = (changed = false) =>
    attempt('accounts.deleteFailed', async () => {
      const plan = await planAccountDeletion(id)
      if (plan.blockedBy) {
        return ask({
          testID: 'account-delete-blocked',
          title: t('accounts.deleteBlockedTitle', { name }),
          message: blockedText(plan.blockedBy, archived, t),
          buttons: archived
            ? [{ text: t('common.close'), tone: 'primary' }]
            : [
                { text: t('common.cancel'), tone: 'tonal', role: 'cancel' },
                { text: t('accounts.archive'), tone: 'primary', onPress: askToArchive },
              ],
        })
      }
      const hasSpace = (await myLiveSpaceId()) !== null
      const text = deletionText(plan, hasSpace, { t, locale })
      ask({
        testID: 'account-delete-confirm',
        title: t('accounts.deleteTitle', { name }),
        message: changed ? `${t('accounts.deletePlanChanged')}\n\n${text}` : text,
        buttons: [
          { text: t('common.cancel'), tone: 'primary', role: 'cancel' },
          { text: deleteButtonText(plan, t), tone: 'danger', onPress: () => remove(plan) },
        ],
      })
    })

  const remove = (plan: AccountDeletion) =>
    attempt('accounts.deleteFailed', async () => {
      onDeleting?.(account)
      try {
        await deleteAccount(plan)
      } catch (failure) {
        onDeleting?.(null)
        if (!(failure instanceof AccountDeletionPlanChangedError)) throw failure
        setError('accounts.deletePlanChanged')
        return askToDelete(true)
      }
      if (!gone.current) onDeleted()
    })

  return (
    <Box testID="account-lifecycle" gap="$md">
      <AppText size="$label" color="$textSecondary" role="heading" aria-level={2}>
        {t('accounts.lifecycleTitle')}
      </AppText>
      {archived && (
        <AppText testID="account-archived-note" size="$bodyS" color="$textSecondary">
          {t('accounts.archivedNote')}
        </AppText>
      )}
      <Buttons>
        {archived ? (
          <Button testID="account-unarchive" variant="tonal" onPress={restore}>
            {t('accounts.unarchive')}
          </Button>
        ) : (
          <Button testID="account-archive" variant="tonal" onPress={askToArchive}>
            {t('accounts.archive')}
          </Button>
        )}
        <Button
          testID="account-delete"
          variant="danger"
          onPress={() => {
            setError(null)
            return askToDelete()
          }}
        >
          {t('accounts.delete')}
        </Button>
      </Buttons>
      <LiveNotice testID="account-lifecycle-error" text={error && t(error)} />
    </Box>
  )
}
