import { type AccessibilityActionEvent, type AccessibilityState, Platform } from 'react-native'

export { HIDDEN_CARET, TEXT_CURSOR } from './inputCursor'

type PressRole = 'button' | 'link' | 'radio' | 'switch' | 'tab'

interface PressA11yOptions {
  checked?: boolean | undefined
  selected?: boolean | undefined
  /** Counts as `selected` where that is not given. */
  pressed?: boolean | undefined
  disabled?: boolean | undefined
  label?: string | undefined
  hint?: string | undefined
}

interface PressA11y {
  readonly accessible?: true
  readonly role?: PressRole
  /** The phone's state. Browsers ignore it and read the aria properties instead. */
  readonly accessibilityState?: AccessibilityState
  readonly 'aria-label'?: string
  readonly 'aria-checked'?: boolean
  readonly 'aria-selected'?: boolean
  readonly 'aria-pressed'?: boolean
  readonly 'aria-current'?: 'page'
  readonly 'aria-disabled'?: true
  readonly accessibilityHint?: string
  readonly accessibilityActions?: { name: string }[]
  readonly onAccessibilityAction?: (event: AccessibilityActionEvent) => void
}

const NONE: PressA11y = {}

/** The word a browser has for "selected" depends on the role. */
function selectedAria(role: PressRole, selected: boolean): PressA11y {
  if (role === 'button') return { 'aria-pressed': selected }
  if (role === 'link') return selected ? { 'aria-current': 'page' } : NONE
  if (role === 'tab') return { 'aria-selected': selected }
  return { 'aria-checked': selected }
}

/**
 * What assistive technology is told of an element whose press runs `onPress`. The element keeps
 * its own press handler as well; without one it is not marked at all.
 */
export function pressA11y(
  onPress: (() => unknown) | null | undefined,
  role: PressRole = 'button',
  options: PressA11yOptions = {},
): PressA11y {
  if (!onPress) return NONE
  const { checked, disabled, label, hint } = options
  const selected = options.selected ?? options.pressed
  return {
    accessible: true,
    role,
    accessibilityState: {
      ...(checked !== undefined && { checked }),
      ...(selected !== undefined && { selected }),
      ...(disabled && { disabled }),
    },
    ...(selected !== undefined && selectedAria(role, selected)),
    ...(checked !== undefined && { 'aria-checked': checked }),
    ...(disabled && { 'aria-disabled': true }),
    ...(label !== undefined && { 'aria-label': label }),
    ...(hint && { accessibilityHint: hint }),
    // TalkBack presses buttons on its own; other roles have to offer it. VoiceOver presses them all,
    // and would list the action under this very name.
    ...(role !== 'button' &&
      Platform.OS !== 'ios' && {
        accessibilityActions: [{ name: 'activate' }],
        onAccessibilityAction: (event: AccessibilityActionEvent) => {
          if (event.nativeEvent.actionName === 'activate') onPress()
        },
      }),
  }
}
