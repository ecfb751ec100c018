import DateTimePicker, { DateTimePickerAndroid } from '@react-native-community/datetimepicker'
import { useEffect, useEffectEvent, useState } from 'react'
import { type DatePrefs, firstWeekdayIndex, useTranslation } from '@/i18n'
import { platformName } from '@/platform/device'
import { Button } from '../controls/Button'
import { Box, isDark, useTheme } from '../layer'
import { Sheet } from '../layers/Sheet'

export type DatePickerMode = 'date' | 'time'

export interface DatePickerProps {
  mode: DatePickerMode
  value: Date
  prefs: DatePrefs
  /** Gets the moment with its date or its time changed. */
  onPick: (value: Date) => void
  onDismiss: () => void
}

/** The system's picker of a date or a time, open for as long as it is mounted. */
export function DatePicker(props: DatePickerProps) {
  return platformName === 'ios' ? <PickerSheet {...props} /> : <PickerDialog {...props} />
}

/** The library's own component would open the dialog anew, as it began, with every redraw. */
function PickerDialog({ mode, value, prefs, onPick, onDismiss }: DatePickerProps) {
  const pick = useEffectEvent(onPick)
  const dismiss = useEffectEvent(onDismiss)
  const open = useEffectEvent(() =>
    DateTimePickerAndroid.open({
      mode,
      value,
      is24Hour: prefs.timeFormat === '24',
      firstDayOfWeek: firstWeekdayIndex(prefs.weekStart),
      onValueChange: (_event, picked) => pick(picked),
      onDismiss: () => dismiss(),
      onError: () => dismiss(),
    }),
  )
  useEffect(() => {
    open()
    return () => void DateTimePickerAndroid.dismiss(mode)
  }, [mode])
  return null
}

/** iOS has no dialog of its own, and reports every turn of a wheel: "Done" picks. */
function PickerSheet({ mode, value, prefs, onPick, onDismiss }: DatePickerProps) {
  const { t } = useTranslation()
  const theme = useTheme()
  const [picked, setPicked] = useState(value)
  return (
    <Sheet title={mode === 'date' ? t('form.date') : t('form.time')} onClose={onDismiss}>
      <Box px="$lg" paddingBottom="$lg" gap="$md">
        <DateTimePicker
          mode={mode}
          display={mode === 'date' ? 'inline' : 'spinner'}
          value={picked}
          locale={pickerLocale(prefs)}
          accentColor={theme.brand}
          themeVariant={isDark(theme) ? 'dark' : 'light'}
          onValueChange={(_event, moment) => setPicked(moment)}
        />
        <Button onPress={() => onPick(picked)}>{t('form.done')}</Button>
      </Box>
    </Sheet>
  )
}

/** iOS reads the clock and the first weekday from the locale. */
function pickerLocale({ locale, timeFormat, weekStart }: DatePrefs): string {
  const clock = timeFormat === '24' ? 'h23' : 'h12'
  return `${locale}-u-fw-${weekStart === 'sunday' ? 'sun' : 'mon'}-hc-${clock}`
}
