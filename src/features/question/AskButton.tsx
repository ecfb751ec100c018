import { useState } from 'react'
import { useTranslation } from '@/i18n'
import { Button } from '@/ui'
import { CanISpendModal } from './CanISpendModal'

/** Opens the question that the whole budget is kept for. */
export function AskButton() {
  const { t } = useTranslation()
  const [asking, setAsking] = useState(false)
  return (
    <>
      <Button onPress={() => setAsking(true)}>{t('budget.canISpend')}</Button>
      {asking && <CanISpendModal onClose={() => setAsking(false)} />}
    </>
  )
}
