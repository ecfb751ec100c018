/*
 * Shows the rows a form is built from, along with the date, currency and rate controls that go
 * with them. Values that can be changed live in a Held, and the remaining rows are fixed and
 * ignore presses. Dates is used both inside a row and alone, with the inline flag as the only
 * difference.
 */
import { localeOf, useLanguage } from '@/i18n'
import { CurrencyChipRow } from '@/ui/choices/CurrencyChipRow'
import { CurrencySearch } from '@/ui/choices/CurrencySearch'
import { CustomRatePanel } from '@/ui/fields/CustomRatePanel'
import { DateRow } from '@/ui/fields/DateRow'
import { FieldRow } from '@/ui/fields/FieldRow'
import { FormGroup } from '@/ui/fields/FormRow'
import { InlineRow } from '@/ui/fields/InlineRow'
import type { Section } from '../Gallery'
import { Held } from './Held'

const nothing = () => {}
/**
 * Months count from zero, so 11 is December: 17 December 2026, 14:05 in the device's time zone. A
 * fixed date keeps the page the same from day to day.
 */
const START = new Date(2026, 11, 17, 14, 5)

function Dates({ inline }: { inline?: boolean }) {
  // Taken from the current language through a hook, so the date is written the way that language's
  // locale does it.
  const locale = localeOf(useLanguage())
  return (
    <Held start={START}>
      {(value, set) => (
        <DateRow value={value} onChange={set} locale={locale} withTime inline={inline} />
      )}
    </Held>
  )
}

/**
 * The rows cover the cases of FieldRow: active, without a value (null), with an error, and a long
 * note that wraps and is marked as the last of its group.
 */
export const formRows: readonly Section[] = [
  {
    name: 'form rows',
    content: (
      <FormGroup>
        <FieldRow label="Amount" value="1,234.50" mono active onPress={nothing} testID="amount" />
        <FieldRow label="Category" value={null} onPress={nothing} />
        <FieldRow
          label="Account"
          value="Everyday card"
          error="Select an account"
          onPress={nothing}
          testID="account"
        />
        <InlineRow label="Date">
          <Dates inline />
        </InlineRow>
        <FieldRow
          label="Note"
          value="A longer note that wants more than one line to say everything it has to say"
          wrap
          last
          onPress={nothing}
        />
      </FormGroup>
    ),
  },
  { name: 'date buttons', content: <Dates /> },
  {
    name: 'currency strip',
    content: (
      <Held start="GBP">
        {(value, set) => (
          <CurrencyChipRow value={value} accountCurrency="EUR" onChange={set} onMore={nothing} />
        )}
      </Held>
    ),
  },
  { name: 'own rate', content: <CustomRatePanel from="EUR" to="RSD" onDone={nothing} /> },
  {
    name: 'currency search',
    content: (
      <Held start="EUR">{(value, set) => <CurrencySearch value={value} onChange={set} />}</Held>
    ),
  },
]
