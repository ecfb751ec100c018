import CalendarDays from 'lucide-react-native/icons/calendar-days'
import { type FocusEvent, useEffect, useRef, useState } from 'react'
import type { View } from 'react-native'
import {
  datePatternOf,
  formatDate,
  parseDateText,
  parseTimeText,
  timePatternOf,
  toDateInputValue,
  useTranslation,
  withDatePart,
} from '@/i18n'
import { afterPress } from '@/platform/afterPress'
import { onIPhone } from '@/platform/device.web'
import { focusKeyboard } from '../a11y/keyboardFocus'
import { pressA11y } from '../a11y/pressA11y'
import { Box, isDark, Press, Row, useTheme } from '../layer'
import { onTouchScreen } from '../layer/pressTraits.web'
import { useEscapeLayer } from '../page/escapeLayer'
import { borderWidth, iconSize, textStyles } from '../theme/tokens'
import type { DatePickerProps } from './DatePicker.tsx'
import { Field } from './Field'

export type { DatePickerMode, DatePickerProps } from './DatePicker.tsx'

/** What a field needs to show a date from end to end. */
const DATE_WIDTH = 120

/**
 * A date or time typed the way the user reads it, with the browser's own calendar beside it. Enter
 * or leaving the field picks, Escape dismisses.
 */
export function DatePicker({ mode, value, prefs, onPick, onDismiss }: DatePickerProps) {
  const { t } = useTranslation()
  const isDate = mode === 'date'
  const shown = formatDate(value, mode, prefs)
  const pattern = isDate ? datePatternOf(prefs) : timePatternOf(prefs)
  const [text, setText] = useState(shown)
  const [error, setError] = useState<string>()
  const [opener] = useState(() => document.activeElement)
  const [calendarFirst] = useState(() => isDate && onTouchScreen())

  /** Ends the picker once: putting the focus back makes the field lose it, which ends it too. */
  const ended = useRef(false)
  function end(how: () => void, backToOpener: boolean) {
    if (ended.current) return
    ended.current = true
    // A press elsewhere takes the focus as it begins.
    if (!backToOpener) return afterPress(how)
    how()
    if (opener instanceof HTMLElement) opener.focus()
  }

  useEscapeLayer(() => end(onDismiss, true), true, 'panel')

  /** Takes what was typed; a text that is no date leaves the picker open with the old one. */
  function take(backToOpener: boolean) {
    if (text === shown) return end(onDismiss, backToOpener)
    const picked = (isDate ? parseDateText : parseTimeText)(text, prefs, value)
    if (picked) return end(() => onPick(picked), backToOpener)
    setText(shown)
    setError(t(isDate ? 'form.dateInvalid' : 'form.timeInvalid', { text, pattern }))
  }

  function onLeave({ currentTarget, relatedTarget, target }: FocusEvent) {
    // Another window in front takes the focus too, but the field keeps its place in this one.
    if (currentTarget.contains(relatedTarget) || document.activeElement === target) return
    take(false)
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears its fields lose the focus
    <div style={{ display: 'contents' }} onBlur={onLeave}>
      {/* In the narrowest windows the calendar goes below, so that the whole date can be read. */}
      <Row width="100%" maxW={320} gap="$sm" alignItems="flex-start" flexWrap="wrap">
        <Box flexGrow={1} flexShrink={1} flexBasis={DATE_WIDTH}>
          <Field
            testID={`${mode}-picker-input`}
            aria-label={t(isDate ? 'form.dateField' : 'form.timeField', { pattern })}
            placeholder={pattern}
            inputMode={isDate || prefs.timeFormat === '24' ? 'numeric' : 'text'}
            autoFocus={!calendarFirst}
            selectTextOnFocus
            blurOnSubmit={false}
            value={text}
            onChangeText={(typed) => {
              setError(undefined)
              setText(typed)
            }}
            onSubmitEditing={() => take(true)}
            error={error}
          />
        </Box>
        {isDate && (
          <CalendarButton
            value={value}
            openAtOnce={calendarFirst}
            onPick={(day) => {
              const picked = withDatePart(value, day)
              if (picked) end(() => onPick(picked), true)
            }}
          />
        )}
      </Row>
    </div>
  )
}

/**
 * Opens the browser's calendar, which belongs to a date input that is never seen itself. An iPhone's
 * comes with the focus and by no other call, and tells of every turn of its wheels.
 */
function CalendarButton({
  value,
  openAtOnce,
  onPick,
}: {
  value: Date
  openAtOnce: boolean
  onPick: (day: string) => void
}) {
  const { t } = useTranslation()
  const theme = useTheme()
  const button = useRef<View>(null)
  const input = useRef<HTMLInputElement>(null)
  const [turnedTo, setTurnedTo] = useState<string>()
  const [takesTaps] = useState(onTouchScreen)

  function open() {
    if (onIPhone()) input.current?.focus()
    try {
      input.current?.showPicker()
      return true
    } catch {
      // Older browsers open it only by a tap on the input; the date can still be typed.
      return false
    }
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: once, while the tap still counts
  useEffect(() => {
    if (!openAtOnce) return
    // Without the focus the picker would not hear of a press elsewhere.
    focusKeyboard(button.current)
    open()
  }, [])

  return (
    <Box position={takesTaps ? 'relative' : 'static'}>
      <Press
        ref={button}
        testID="date-picker-calendar"
        width="$touch"
        height="$touch"
        alignItems="center"
        justifyContent="center"
        borderRadius="$control"
        borderWidth={borderWidth.hairline}
        borderColor="$inputBorder"
        pressStyle={{ opacity: 0.6 }}
        onPress={open}
        {...pressA11y(open, 'button', { label: t('form.openCalendar') })}
      >
        <CalendarDays size={iconSize.md} color={theme.color} />
      </Press>
      {/* Fingers tap it in place of the button. Else it is as wide as the row, so that the calendar
          opens in line with the typed date. */}
      <input
        ref={input}
        type="date"
        tabIndex={-1}
        aria-hidden
        value={turnedTo ?? toDateInputValue(value)}
        onClick={(tap) => {
          // Firefox on Android would close with the same tap what has just been opened.
          if (open() && !onIPhone()) tap.preventDefault()
        }}
        onChange={({ target }) => (onIPhone() ? setTurnedTo(target.value) : onPick(target.value))}
        onBlur={(event) => {
          if (!onIPhone() || (event.relatedTarget && !turnedTo)) return
          event.stopPropagation()
          if (turnedTo) return onPick(turnedTo)
          // Whoever closes the calendar as it was may want to type.
          focusKeyboard(button.current)
        }}
        style={{
          position: 'absolute',
          inset: 0,
          width: '100%',
          // For smaller letters an iPhone enlarges the page, and leaves it so.
          fontSize: textStyles.body.size,
          opacity: 0,
          pointerEvents: takesTaps ? 'auto' : 'none',
          colorScheme: isDark(theme) ? 'dark' : 'light',
        }}
      />
    </Box>
  )
}
