import Eye from 'lucide-react-native/icons/eye'
import EyeOff from 'lucide-react-native/icons/eye-off'
import { useId, useState } from 'react'
import { useTranslation } from '@/i18n'
import { platformName } from '@/platform/device'
import { A11Y_HIDDEN } from '../a11y/a11y'
import { LiveRegion } from '../a11y/LiveRegion'
import { pressA11y } from '../a11y/pressA11y'
import {
  Box,
  INNER_RING,
  Input,
  type InputProps,
  Press,
  type TextSize,
  useInSight,
  useTheme,
} from '../layer'
import { AppText } from '../text/AppText'
import { borderWidth, controlSize, iconSize } from '../theme/tokens'
import { webStyle } from '../theme/webStyle'
import { useWebDense } from '../theme/wide'
import { fieldA11yName, secureProps } from './fieldRules'

export type FieldProps = Omit<InputProps, 'size' | 'editable'> & {
  label?: string | undefined
  error?: string | undefined
  /** Adds the button that shows a hidden text. */
  revealable?: boolean
  disabled?: boolean | undefined
  fontSize?: TextSize | undefined
}

/** The one text input: a label, the box to type in, and what is wrong with it. */
export function Field({
  label,
  error,
  revealable = false,
  secureTextEntry = false,
  disabled = false,
  'aria-label': ownName,
  testID,
  ...input
}: FieldProps) {
  const [revealed, setRevealed] = useState(false)
  const errorId = useId()
  const toggles = revealable && secureTextEntry
  return (
    <Box ref={useInSight(error)}>
      {label && (
        <AppText size="$label" color="$textSecondary" marginBottom="$xs" {...A11Y_HIDDEN}>
          {label}
        </AppText>
      )}
      <Box aria-disabled={disabled || undefined}>
        <FieldInput
          testID={testID}
          failed={Boolean(error)}
          disabled={disabled}
          aria-describedby={error ? errorId : undefined}
          {...(toggles && { paddingRight: controlSize.touch })}
          {...input}
          {...fieldA11yName(label, ownName)}
          {...secureProps(platformName, secureTextEntry, revealable && revealed)}
        />
        {toggles && (
          <RevealToggle
            revealed={revealed}
            onPress={() => setRevealed(!revealed)}
            testID={testID ? `${testID}-reveal` : 'field-reveal'}
          />
        )}
      </Box>
      <LiveRegion>
        {error ? (
          <AppText
            id={errorId}
            size="$bodyS"
            color="$dangerText"
            marginTop="$xs"
            testID={testID && `${testID}-error`}
          >
            {error}
          </AppText>
        ) : null}
      </LiveRegion>
    </Box>
  )
}

/** The box itself, without label and error line. */
function FieldInput({
  fontSize,
  failed,
  disabled,
  onFocus,
  onBlur,
  style,
  ...props
}: InputProps & { fontSize?: TextSize | undefined; failed: boolean; disabled: boolean }) {
  const theme = useTheme()
  const dense = useWebDense()
  const [focused, setFocused] = useState(false)
  return (
    <Input
      family="$body"
      size={fontSize ?? (dense ? '$bodyS' : '$body')}
      color="$color"
      bg="$surface"
      borderRadius="$control"
      borderWidth={borderWidth.hairline}
      px="$md"
      py={dense ? '$sm' : '$md'}
      minHeight={dense ? '$chip' : '$touch'}
      placeholderTextColor={theme.textTertiary}
      cursorColor={theme.brandText}
      style={[webStyle({ caretColor: theme.brandText }), style]}
      selectionHandleColor={theme.brandText}
      // Android paints the selection solid, and the typed text must stay readable on it.
      selectionColor={platformName === 'android' ? theme.brandTint : theme.brandText}
      // A form that refuses what Enter sent is corrected in the same field; in longer texts the key
      // begins a line.
      blurOnSubmit={!props.onSubmitEditing && !props.multiline}
      {...props}
      borderColor={failed ? '$dangerText' : focused ? '$brand' : '$inputBorder'}
      {...(focused && INNER_RING)}
      // Not the input's own "aria-disabled": browsers would take the focus from it.
      {...(disabled && { opacity: 0.4, editable: false, accessibilityState: { disabled: true } })}
      aria-invalid={failed}
      onFocus={(event) => {
        setFocused(true)
        onFocus?.(event)
      }}
      onBlur={(event) => {
        setFocused(false)
        onBlur?.(event)
      }}
    />
  )
}

function RevealToggle({
  revealed,
  onPress,
  testID,
}: {
  revealed: boolean
  onPress: () => void
  testID: string
}) {
  const { t } = useTranslation()
  const { textSecondary } = useTheme()
  const Icon = revealed ? EyeOff : Eye
  return (
    <Press
      testID={testID}
      position="absolute"
      top={0}
      bottom={0}
      right={0}
      width="$touch"
      alignItems="center"
      justifyContent="center"
      borderTopRightRadius="$control"
      borderBottomRightRadius="$control"
      pressStyle={{ opacity: 0.6 }}
      focusStyle={INNER_RING}
      onPress={onPress}
      {...pressA11y(onPress, 'button', {
        label: t(revealed ? 'common.hidePassword' : 'common.showPassword'),
      })}
    >
      <Icon size={iconSize.md} color={textSecondary} />
    </Press>
  )
}
