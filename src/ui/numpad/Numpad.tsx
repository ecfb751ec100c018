import Delete from 'lucide-react-native/icons/delete'
import { memo, type ReactNode, useCallback, useLayoutEffect, useRef } from 'react'
import { useTranslation } from '@/i18n'
import { pressA11y } from '../a11y/pressA11y'
import { Box, Press, Row, useTheme } from '../layer'
import { useTypedKeys } from '../page/typedKeys'
import { AppText } from '../text/AppText'
import { iconSize } from '../theme/tokens'
import { applyNumpadEntry, type NumpadKey, numpadKeyOf } from './numpadKeys'

const ROWS: readonly (readonly NumpadKey[])[] = [
  ['1', '2', '3'],
  ['4', '5', '6'],
  ['7', '8', '9'],
  ['sep', '0', '00', 'back'],
]

/** The keypad for amounts; the screen holds their text. */
export function Numpad({
  value,
  onChange,
  separator = '.',
  maxFraction,
  replaceOnFirstKey,
}: {
  value: string
  onChange: (value: string) => void
  separator?: string
  /** How many decimals the currency has. */
  maxFraction: number
  /** The text that the keypad opens with gives way to the first key. */
  replaceOnFirstKey: boolean
}) {
  // Two keys can come before the first is drawn: each goes on from the text that was typed last.
  const entry = useRef({ value, armed: replaceOnFirstKey && value !== '' })
  const latest = useRef({ onChange, rules: { separator, maxFraction } })
  useLayoutEffect(() => {
    entry.current = { ...entry.current, value }
  }, [value])
  useLayoutEffect(() => {
    latest.current = { onChange, rules: { separator, maxFraction } }
  })

  const press = useCallback((key: NumpadKey) => {
    entry.current = applyNumpadEntry(entry.current, key, latest.current.rules)
    latest.current.onChange(entry.current.value)
  }, [])
  useTypedKeys((typed) => {
    const key = numpadKeyOf(typed)
    if (key !== null) press(key)
    return key !== null
  })
  return <Keys separator={separator} onPress={press} />
}

/** Drawn once, so that each digit shows without delay. */
const Keys = memo(function Keys({
  separator,
  onPress,
}: {
  separator: string
  onPress: (key: NumpadKey) => void
}) {
  const { t } = useTranslation()
  const { color } = useTheme()
  const faces: Partial<Record<NumpadKey, ReactNode>> = {
    sep: separator,
    back: <Delete size={iconSize.nav} color={color} />,
  }
  return (
    <Box gap="$sm">
      {ROWS.map((keys) => (
        <Row key={keys[0]} gap="$sm">
          {keys.map((key) => (
            <NumpadButton
              key={key}
              testID={`numpad-${key}`}
              label={key === 'back' ? t('tx.numpadErase') : undefined}
              onPress={() => onPress(key)}
            >
              {faces[key] ?? key}
            </NumpadButton>
          ))}
        </Row>
      ))}
    </Box>
  )
})

function NumpadButton({
  testID,
  label,
  onPress,
  children,
}: {
  testID: string
  label: string | undefined
  onPress: () => void
  children: ReactNode
}) {
  return (
    <Press
      testID={testID}
      flex={1}
      height="$key"
      alignItems="center"
      justifyContent="center"
      borderRadius="$key"
      bg="$surfaceAlt"
      pressStyle={{ opacity: 0.6 }}
      onPress={onPress}
      {...pressA11y(onPress, 'button', { label })}
    >
      {typeof children === 'string' ? (
        <AppText family="$mono" size="$key">
          {children}
        </AppText>
      ) : (
        children
      )}
    </Press>
  )
}
