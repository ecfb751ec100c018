/*
 * Shows the controls with which a value is chosen: switches, a radio list and the pickers for
 * currency and category. They are controlled components, so each sits in a Held that keeps its
 * value and passes back the setter; without it a press would change nothing on the page. The
 * category labels take no value and stand alone.
 */
import { CategoryLabel } from '@/ui/choices/CategoryLabel'
import { type CategoryChoice, CategoryPicker } from '@/ui/choices/CategoryPicker'
import { CurrencyPicker } from '@/ui/choices/CurrencyPicker'
import { RadioList } from '@/ui/controls/RadioList'
import { Switch } from '@/ui/controls/Switch'
import { Box } from '@/ui/layer'
import type { Section } from '../Gallery'
import { Held } from './Held'

/**
 * Fills in what the samples have in common: each is an expense, and the description is null unless
 * one is given.
 */
const category = (
  id: string,
  name: string,
  icon: string,
  description: string | null = null,
): CategoryChoice => ({ id, name, icon, type: 'expense', description })

/**
 * The samples differ on purpose in what strains a layout: with and without a description, a long
 * name in Cyrillic, a long description, and an icon name that is meant to match no icon, so that
 * the picker has to cope with it.
 */
const CATEGORIES = [
  category('groceries', 'Groceries', 'shopping-basket', 'Food and household'),
  category('transport', 'Public transport', 'bus'),
  category('care', 'Достопримечательности и развлечения', 'sparkles'),
  category('pets', 'Pets', 'paw-print', 'Food, vet, toys and everything else they need'),
  category('other', 'Something old', 'no-such-icon'),
]

/**
 * A start value has to be one of the choices offered, or nothing is selected at first: "cash" is a
 * value in the radio list and "transport" an id in CATEGORIES. The savings item has no subtitle,
 * which shows a row with a title alone beside rows with two lines.
 */
export const choices: readonly Section[] = [
  {
    name: 'switch',
    content: (
      <Box gap="$sm" bg="$surface" p="$lg" borderRadius="$card">
        <Held start={true}>
          {(on, set) => (
            <Switch
              testID="reports"
              label="Send crash reports"
              hint="They never hold amounts, names or notes."
              value={on}
              onChange={set}
            />
          )}
        </Held>
        <Held start={false}>
          {(on, set) => <Switch label="Weekly summary" value={on} onChange={set} />}
        </Held>
      </Box>
    ),
  },
  {
    name: 'radio list',
    content: (
      <Box bg="$surface" px="$lg" borderRadius="$card">
        <Held start="cash">
          {(value, set) => (
            <RadioList
              items={[
                { value: 'cash', title: 'Cash', subtitle: 'EUR', testID: 'radio-cash' },
                { value: 'card', title: 'Everyday card', subtitle: 'RSD', testID: 'radio-card' },
                { value: 'savings', title: 'Savings', testID: 'radio-savings' },
              ]}
              value={value}
              onChange={set}
            />
          )}
        </Held>
      </Box>
    ),
  },
  {
    name: 'currency picker',
    content: (
      <Held start="EUR">{(value, set) => <CurrencyPicker value={value} onChange={set} />}</Held>
    ),
  },
  {
    name: 'category label',
    content: (
      <Box gap="$sm">
        <CategoryLabel name="Groceries" icon="shopping-basket" type="expense" />
        <CategoryLabel name="Salary" type="income" tone="secondary" size="$bodyS" />
      </Box>
    ),
  },
  {
    name: 'category picker',
    content: (
      <Held start="transport">
        {(value, set) => <CategoryPicker categories={CATEGORIES} value={value} onChange={set} />}
      </Held>
    ),
  },
]
