/*
 * Shows the frames around a screen's content: the two kinds of header, and the sign-in screen with
 * a field and a button in it. Everything is static, and going back or pressing an action does
 * nothing.
 */
import Plus from 'lucide-react-native/icons/plus'
import { Button } from '@/ui/controls/Button'
import { Field } from '@/ui/fields/Field'
import { Box } from '@/ui/layer'
import { AuthScreen } from '@/ui/page/AuthScreen'
import { ScreenHeader, TopBar } from '@/ui/page/headers'
import type { Section } from '../Gallery'

const nothing = () => {}

const CONTINUE = 'Continue'

/**
 * The sign-in screen is a whole screen placed inside a scrolling page, so a box of height 420
 * gives it a bounded area to lay itself out in.
 */
export const frames: readonly Section[] = [
  {
    name: 'headers',
    content: (
      <Box gap="$lg">
        <TopBar
          title="Transactions"
          action={{ label: 'Select', onPress: nothing, testID: 'select' }}
        />
        <ScreenHeader
          title="Accounts"
          onBack={nothing}
          testID="accounts-header"
          action={{ label: 'Add', onPress: nothing, testID: 'add', icon: Plus }}
        />
      </Box>
    ),
  },
  {
    name: 'auth',
    content: (
      <Box height={420}>
        <AuthScreen title="Sign in" subtitle="Your budget on every device" testID="auth">
          <Field label="E-mail" placeholder="you@example.com" />
          <Button onPress={nothing}>{CONTINUE}</Button>
        </AuthScreen>
      </Box>
    ),
  },
]
