/*
 * Shows the text styles, the button variants and states, and a button whose action takes time. The
 * static buttons share a handler that does nothing. SlowButton alone keeps state, so that a press,
 * the busy phase and the end of the run can be followed in its label.
 */
import Plus from 'lucide-react-native/icons/plus'
import { useState } from 'react'
import { Button, type ButtonProps, type ButtonVariant } from '@/ui/controls/Button'
import { Box, Row, type TextStyleToken, useTheme } from '@/ui/layer'
import { AppText } from '@/ui/text/AppText'
import { iconSize, textStyles } from '@/ui/theme/tokens'
import type { Section } from '../Gallery'

const VARIANTS: readonly ButtonVariant[] = ['primary', 'tonal', 'text', 'danger', 'outline']
const nothing = () => {}

function AddIcon() {
  // The colour is read from the theme during render, which is why the icon is a component and not
  // a ready element: it follows the light or dark scheme.
  return <Plus size={iconSize.md} color={useTheme().onBrandFill} />
}

/**
 * These props are spread after the defaults of the button, so a state can also replace onPress.
 * The first item is both label and React key and must be unique.
 */
const STATES: readonly [string, Partial<ButtonProps>][] = [
  ['With icon', { icon: <AddIcon /> }],
  ['Busy', { busy: true }],
  ['Disabled', { disabled: true }],
  ['Compact', { density: 'compact', variant: 'tonal' }],
  ['Dense', { density: 'dense', variant: 'tonal' }],
]

/** An action that takes a moment: a second press in that time must not start it again. */
function SlowButton() {
  // Two counters instead of one flag: the button is busy while started exceeds done. One press
  // gives "Run 1, done 0" and 300 ms later "Run 1, done 1"; a second press that got through in
  // between would show as "Run 2".
  const [runs, setRuns] = useState({ started: 0, done: 0 })
  async function run() {
    setRuns((before) => ({ ...before, started: before.started + 1 }))
    await new Promise((resolve) => setTimeout(resolve, 300))
    // Adds to the latest state, because the runs value this call closed over is out of date after
    // the wait.
    setRuns((before) => ({ ...before, done: before.done + 1 }))
  }
  const label = `Run ${runs.started}, done ${runs.done}`
  return (
    <Button onPress={run} busy={runs.started > runs.done} testID="slow">
      {label}
    </Button>
  )
}

export const basics: readonly Section[] = [
  { name: 'guard', content: <SlowButton /> },
  {
    name: 'text',
    content: (
      <Box gap="$xs">
        {Object.keys(textStyles).map((name) => (
          <AppText key={name} size={`$${name}` as TextStyleToken} numberOfLines={1}>
            {name}
          </AppText>
        ))}
      </Box>
    ),
  },
  {
    name: 'buttons',
    content: (
      <Box gap="$md">
        <Row gap="$md" flexWrap="wrap">
          {VARIANTS.map((variant) => (
            <Button key={variant} variant={variant} onPress={nothing} testID={`button-${variant}`}>
              {variant}
            </Button>
          ))}
        </Row>
        <Row gap="$md" flexWrap="wrap">
          {STATES.map(([label, state]) => (
            <Button key={label} onPress={nothing} {...state}>
              {label}
            </Button>
          ))}
        </Row>
      </Box>
    ),
  },
]
