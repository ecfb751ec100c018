/*
 * Shows what opens above the page: a sheet with short or long content, and a question that leads
 * to a second one. The sheet is part of the tree and exists while a Held value is set. Questions
 * go another way: showConfirm hands them over, the ConfirmHost rendered in Question displays them,
 * and the answer comes back through the handler of the pressed button.
 */
import { useState } from 'react'
import { Button } from '@/ui/controls/Button'
import { Field } from '@/ui/fields/Field'
import { Box, Row } from '@/ui/layer'
import { ConfirmHost } from '@/ui/layers/ConfirmHost'
import { showConfirm } from '@/ui/layers/confirmStore'
import { Sheet } from '@/ui/layers/Sheet'
import { AppText } from '@/ui/text/AppText'
import type { Section } from '../Gallery'
import { Held } from './Held'

const SAVE = 'Save'
const ASK = 'Question'
const KINDS = ['short', 'long'] as const
const lines = Array.from({ length: 40 }, (_, line) => `Line ${line + 1}`)

/** Asks, asks again after "Discard", and lists the answers. */
function Question() {
  const [answers, setAnswers] = useState<string[]>([])
  // Builds on the latest list, since the handler belongs to the render in which the question was
  // asked, and its own view of the answers may be old.
  const answer = (text: string) => setAnswers((given) => [...given, text])

  // Runs from the "Discard" handler of the first question, so a new question is asked while the
  // former is being answered. "Discard" itself is not noted: staying once, then discarding and
  // turning on gives "stay, turn on".
  const askAgain = () => {
    showConfirm({
      testID: 'again',
      title: 'Turn on notifications?',
      buttons: [
        { text: 'Not now', tone: 'text', onPress: () => answer('not now') },
        { text: 'Turn on', tone: 'primary', onPress: () => answer('turn on') },
      ],
    })
  }
  const ask = () => {
    showConfirm({
      testID: 'discard',
      title: 'Discard changes?',
      message: "What you entered won't be saved.",
      buttons: [
        { text: 'Stay', tone: 'tonal', role: 'cancel', onPress: () => answer('stay') },
        { text: 'Discard', tone: 'danger', onPress: askAgain },
      ],
    })
  }
  return (
    <>
      <Button testID="ask" variant="tonal" onPress={ask}>
        {ASK}
      </Button>
      <AppText testID="answers">{answers.join(', ')}</AppText>
      <ConfirmHost />
    </>
  )
}

/**
 * The Held value is null while the sheet is closed and otherwise names its content. Its type is
 * given explicitly, as a start of null alone would not admit the two kinds. Both onClose and the
 * Save button set null, which unmounts the sheet and drops what was typed in its field.
 */
export const layers: readonly Section[] = [
  {
    name: 'sheet and question',
    content: (
      <Row gap="$sm" flexWrap="wrap">
        <Held<(typeof KINDS)[number] | null> start={null}>
          {(open, set) => (
            <>
              {KINDS.map((kind) => (
                <Button
                  key={kind}
                  testID={`open-${kind}`}
                  variant="tonal"
                  onPress={() => set(kind)}
                >
                  {kind}
                </Button>
              ))}
              {open && (
                <Sheet
                  title="Monthly limit"
                  testID="sheet"
                  onClose={() => set(null)}
                  footer={<Button onPress={() => set(null)}>{SAVE}</Button>}
                >
                  <Box px="$lg" paddingBottom="$lg" gap="$md">
                    <Field label="Limit" />
                    {open === 'long' && lines.map((line) => <AppText key={line}>{line}</AppText>)}
                  </Box>
                </Sheet>
              )}
            </>
          )}
        </Held>
        <Question />
      </Row>
    ),
  },
]
