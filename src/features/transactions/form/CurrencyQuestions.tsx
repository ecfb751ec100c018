import { useTranslation } from '@/i18n'
import { AppText, Button, LiveRegion } from '@/ui'
import { InfoBlock } from './InfoBlock'
import { type AmountAsk, answerAmountAsk, askText } from './questions'
import type { EntryForm } from './useEntryForm'

/** Asks what to do with amounts and rates that were typed for other currencies. */
export function CurrencyQuestions({ form }: { form: EntryForm }) {
  return (
    <LiveRegion testID="tx-currency-ask-region">
      {form.asks.map((ask) => (
        <Question key={ask.kind} ask={ask} form={form} />
      ))}
    </LiveRegion>
  )
}

function Question({ ask, form }: { ask: AmountAsk; form: EntryForm }) {
  const { t, locale } = useTranslation()
  const { text, keep, reenter } = askText(ask, t, locale)
  const testID = `tx-currency-ask-${ask.kind}`
  const answer = (choice: 'keep' | 'reenter') => () => {
    const { patch, panel } = answerAmountAsk(ask, choice, locale)
    form.change(patch)
    if (panel) form.show(panel)
  }
  return (
    <InfoBlock testID={testID}>
      <AppText size="$bodyS">{text}</AppText>
      {keep !== null && (
        <Button testID={`${testID}-keep`} variant="tonal" onPress={answer('keep')}>
          {keep}
        </Button>
      )}
      <Button testID={`${testID}-reenter`} variant="text" onPress={answer('reenter')}>
        {reenter}
      </Button>
    </InfoBlock>
  )
}
