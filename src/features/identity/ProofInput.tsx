import type { ReactNode } from 'react'
import { useTranslation } from '@/i18n'
import type { ReauthProof } from '@/services'
import { AppText } from '@/ui'
import { GoogleConfirm } from './GoogleConfirm'
import type { useReauthMethod } from './useReauthMethod'

/** Asks for the proof that the account can give: a sign-in at Google, or the password that the children take. */
export function ProofInput({
  testID,
  method,
  disabled,
  refusal,
  onProof,
  children,
}: {
  testID: string
  method: ReturnType<typeof useReauthMethod>
  disabled: boolean
  /** What came of the last proof. */
  refusal: { status: string } | null
  onProof: (proof: ReauthProof) => unknown
  children: ReactNode
}) {
  const { t } = useTranslation()
  switch (method) {
    case 'checking':
      return (
        <AppText testID={`${testID}-checking`} color="$textSecondary">
          {t('auth.reauth.checking')}
        </AppText>
      )
    case 'google':
      return (
        <GoogleConfirm
          testID={`${testID}-google`}
          disabled={disabled}
          refusal={refusal}
          onProof={onProof}
        />
      )
    case 'password':
      return children
  }
}
