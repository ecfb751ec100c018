/*
 * Shows text and money fields, segmented controls, chips and an information hint. Fields and
 * Choices keep their own state and are used twice, once plainly and once inside WebDense, so the
 * same content can be compared in both densities. The two copies share no state: typing in one
 * leaves the other as it was.
 */
import { useState } from 'react'
import { Chip } from '@/ui/controls/Chip'
import { SegmentedControl } from '@/ui/controls/SegmentedControl'
import { Field } from '@/ui/fields/Field'
import { MoneyField } from '@/ui/fields/MoneyField'
import { Box, Row } from '@/ui/layer'
import { InfoHint } from '@/ui/layers/InfoHint'
import { Card } from '@/ui/lists/Card'
import { AppText } from '@/ui/text/AppText'
import { WebDense } from '@/ui/theme/wide'
import type { Section } from '../Gallery'

function Fields() {
  const [name, setName] = useState('Groceries')
  // The amount is held as text, so "1234.50" keeps its last zero, which a number would lose.
  const [amount, setAmount] = useState('1234.50')
  // The name and amount fields are controlled by the state above. The others get at most a
  // defaultValue and keep what is typed themselves.
  return (
    <Box gap="$lg">
      <Field label="Name" value={name} onChangeText={setName} testID="name" />
      <Field label="Empty" placeholder="What was it for?" testID="empty" />
      <Field
        label="Password"
        defaultValue="correct horse"
        secureTextEntry
        revealable
        testID="password"
      />
      <MoneyField
        label="Amount"
        value={amount}
        onChangeValue={setAmount}
        currency="USD"
        testID="amount"
      />
      <Field
        label="With an error"
        defaultValue="12.345"
        error="No more than 2 digits"
        testID="bad"
      />
      <Field label="Disabled" defaultValue="Cannot be changed" disabled testID="off" />
    </Box>
  )
}

/**
 * The const assertion turns the three words into a union type, so the state in Choices accepts no
 * other kind.
 */
const KINDS = ['expense', 'income', 'transfer'] as const

function Choices() {
  // Both segmented controls and the row of chips read and set this one value, so a press on any of
  // them moves the selection in all three. The chip with the hint sets it back to "expense".
  const [kind, setKind] = useState<(typeof KINDS)[number]>('expense')
  const items = KINDS.map((value) => ({ value, label: value, testID: `kind-${value}` }))
  return (
    <Box gap="$md">
      <SegmentedControl items={items} value={kind} onChange={setKind} />
      <SegmentedControl items={items} value={kind} onChange={setKind} compact />
      <Row gap="$sm" flexWrap="wrap">
        {KINDS.map((value) => (
          <Chip
            key={value}
            label={value}
            selected={value === kind}
            onPress={() => setKind(value)}
            testID={`chip-${value}`}
          />
        ))}
      </Row>
      <Chip
        label="With a hint"
        hint="A second line that is far too long for a phone and so ends in three dots"
        onPress={() => setKind('expense')}
      />
    </Box>
  )
}

const AUTO_POST = 'Post automatically'

/**
 * The dense section repeats the testIDs of the two before it. With all sections shown, an id such
 * as "amount" occurs more than once, so a lookup by id should open the page on a single section.
 */
export const entry: readonly Section[] = [
  { name: 'fields', content: <Fields /> },
  { name: 'choices', content: <Choices /> },
  {
    name: 'dense',
    content: (
      <WebDense on>
        <Fields />
        <Choices />
      </WebDense>
    ),
  },
  {
    name: 'hint',
    content: (
      <Card>
        <InfoHint text="Recurring payments are posted on their day without asking." testID="hint">
          <AppText>{AUTO_POST}</AppText>
        </InfoHint>
      </Card>
    ),
  },
]
