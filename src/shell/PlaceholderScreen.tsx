import { usePathname } from 'expo-router'
import { useState, useSyncExternalStore } from 'react'
import { ownerSnapshot, subscribeOwner } from '@/data/owner/owner'
import { AppText, Field } from '@/ui'
import { Box } from '@/ui/layer'
import { useDiscardGuard } from './useDiscardGuard'

/** Holds the place of a screen that is still to be written, and tells whose data the device holds. */
export function PlaceholderScreen() {
  const path = usePathname()
  const owner = useSyncExternalStore(subscribeOwner, ownerSnapshot, ownerSnapshot)
  return (
    <Box flex={1} bg="$background" p="$lg">
      <AppText color="$textSecondary">{path}</AppText>
      <AppText testID="owner" size="$caption" color="$textTertiary">
        {owner}
      </AppText>
    </Box>
  )
}

/** Holds the place of a form: what is typed into it counts as unsaved. */
export function PlaceholderForm() {
  const path = usePathname()
  const [text, setText] = useState('')
  useDiscardGuard(text !== '')
  return (
    <Box flex={1} bg="$background" p="$lg">
      <Field label={path} value={text} onChangeText={setText} />
    </Box>
  )
}
