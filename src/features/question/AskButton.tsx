import { useTranslation } from '@/i18n'
import { Button } from '@/ui'
import type { ButtonProps } from '@/ui/controls/Button'
import { useScreenSheet } from '@/ui/layers/ScreenSheet'
import { CanISpendModal } from './CanISpendModal'

/** Opens the question that the whole budget is kept for. */
export function AskButton(look: Omit<ButtonProps, 'children' | 'onPress'>) {
  const { t } = useTranslation()
  const openSheet = useScreenSheet()
  return (
    <Button {...look} onPress={() => openSheet((close) => <CanISpendModal onClose={close} />)}>
      {t('budget.canISpend')}
    </Button>
  )
}
