import type { ReactNode } from 'react'
import { useTranslation } from '@/i18n'
import { Button } from '../controls/Button'
import { Buttons } from '../controls/Buttons'
import { LiveNotice } from '../states/LiveNotice'
import { AppText } from '../text/AppText'
import { Card } from './Card'

/** Asks in place of a list whether something in it shall go, and tells why it didn't. */
export function ConfirmCard({
  testID,
  title,
  body,
  children,
  error,
  errorID,
  action,
  busy,
  ready = true,
  onConfirm,
  onCancel,
}: {
  testID: string
  title: string
  body: string
  /** What the user has to give first. */
  children?: ReactNode
  error: string | null
  errorID: string
  action: string
  busy: boolean
  ready?: boolean
  /** Missing where something among the children confirms. */
  onConfirm?: (() => unknown) | undefined
  onCancel: () => void
}) {
  const { t } = useTranslation()
  return (
    <Card testID={testID} gap="$lg">
      <AppText size="$titleS" role="heading" aria-level={2}>
        {title}
      </AppText>
      <AppText>{body}</AppText>
      {children}
      <LiveNotice testID={errorID} text={error} />
      <Buttons>
        {onConfirm && (
          <Button
            testID={`${testID}-submit`}
            variant="danger"
            busy={busy}
            disabled={busy || !ready}
            onPress={onConfirm}
          >
            {action}
          </Button>
        )}
        <Button testID={`${testID}-cancel`} variant="text" disabled={busy} onPress={onCancel}>
          {t('common.cancel')}
        </Button>
      </Buttons>
    </Card>
  )
}
