import Delete from 'lucide-react-native/icons/delete'
import { memo, type Ref, type RefObject, useCallback, useLayoutEffect, useRef } from 'react'
import type { View } from 'react-native'
import { useTranslation } from '@/i18n'
import { pressA11y } from '../a11y/pressA11y'
import { Box, Press, Row, useTheme } from '../layer'
import { useTypedKeys } from '../page/typedKeys'
import { AppText } from '../text/AppText'
import { iconSize } from '../theme/tokens'
import { useFingers } from './fingers'
import { applyNumpadEntry, NUMPAD_ROWS, type NumpadKey, numpadKeyOf } from './numpadKeys'

/** The keypad for amounts; the screen holds their text. */
export function Numpad({
  value,
  onChange,
  separator = '.',
  maxFraction,
  replaceOnFirstKey,
  done,
  onDone,
}: {
  value: string
  onChange: (value: string) => void
  separator?: string
  /** How many decimals the currency has. */
  maxFraction: number
  /** The text that the keypad opens with gives way to the first key. */
  replaceOnFirstKey: boolean
  /** The button that ends the typing, and what it does: it is heard like the keys. */
  done: RefObject<View | null>
  onDone: () => void
}) {
  // Two keys can come before the first is drawn: each goes on from the text that was typed last.
  const entry = useRef({ value, armed: replaceOnFirstKey && value !== '' })
  const latest = useRef({ onChange, onDone, rules: { separator, maxFraction } })
  useLayoutEffect(() => {
    entry.current = { ...entry.current, value }
  }, [value])
  useLayoutEffect(() => {
    latest.current = { onChange, onDone, rules: { separator, maxFraction } }
  })

  const press = useCallback((key: NumpadKey) => {
    entry.current = applyNumpadEntry(entry.current, key, latest.current.rules)
    latest.current.onChange(entry.current.value)
  }, [])
  const finish = useCallback(() => latest.current.onDone(), [])
  useTypedKeys((typed) => {
    const key = numpadKeyOf(typed)
    if (key !== null) press(key)
    return key !== null
  })
  return <Keys separator={separator} onPress={press} done={done} onDone={finish} />
}

/** Apart from the amount, so that each digit shows without delay. */
const Keys = memo(function Keys({
  separator,
  onPress,
  done,
  onDone,
}: {
  separator: string
  onPress: (key: NumpadKey) => void
  done: RefObject<View | null>
  onDone: () => void
}) {
  const { pad, first, held } = useFingers(onPress, done, onDone)
  return (
    <Box testID="numpad" gap="$sm" {...pad}>
      {NUMPAD_ROWS.map((keys) => (
        <Row key={keys[0]} gap="$sm">
          {keys.map((name) => (
            <Key
              key={name}
              ref={name === NUMPAD_ROWS[0][0] ? first : undefined}
              name={name}
              face={name === 'sep' ? separator : name}
              held={name === held}
              onPress={onPress}
            />
          ))}
        </Row>
      ))}
    </Box>
  )
})

const HELD = { opacity: 0.6 } as const

const Key = memo(function Key({
  ref,
  name,
  face,
  held,
  onPress,
}: {
  ref: Ref<View> | undefined
  name: NumpadKey
  face: string
  held: boolean
  onPress: (key: NumpadKey) => void
}) {
  const { t } = useTranslation()
  const { color } = useTheme()
  const press = () => onPress(name)
  const label = name === 'back' ? t('tx.numpadErase') : undefined
  return (
    <Press
      ref={ref}
      testID={`numpad-${name}`}
      flex={1}
      height="$key"
      alignItems="center"
      justifyContent="center"
      borderRadius="$key"
      bg="$surfaceAlt"
      {...(held && HELD)}
      pressStyle={HELD}
      onPress={press}
      {...pressA11y(press, 'button', { label })}
    >
      {name === 'back' ? (
        <Delete size={iconSize.nav} color={color} />
      ) : (
        <AppText family="$mono" size="$key">
          {face}
        </AppText>
      )}
    </Press>
  )
})
