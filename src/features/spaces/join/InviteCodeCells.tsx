import { useState } from 'react'
import { INVITE_CODE_LENGTH, normalizeInviteCode } from '@/core'
import { platformName } from '@/platform/device'
import { A11Y_HIDDEN } from '@/ui/a11y/a11y'
import { HIDDEN_CARET, TEXT_CURSOR } from '@/ui/a11y/inputCursor'
import { Box, INNER_RING, Input, Row } from '@/ui/layer'
import { AppText } from '@/ui/text/AppText'
import { borderWidth } from '@/ui/theme/tokens'

const PLACES = Array.from({ length: INVITE_CODE_LENGTH }, (_, place) => place)
const HALF = INVITE_CODE_LENGTH / 2
const DASH = '-'

/** Phones take what has no opacity at all for absent: iPhones give it no touch, and none reads it out. */
const UNSEEN = platformName === 'web' ? 0 : 0.02

/** Takes an invite code, each character in a cell of its own. */
export function InviteCodeCells({
  testID,
  label,
  value,
  onChangeText,
  onSubmitEditing,
}: {
  testID: string
  label: string
  value: string
  onChangeText: (text: string) => void
  onSubmitEditing: () => void
}) {
  const [focused, setFocused] = useState(false)
  const code = normalizeInviteCode(value).slice(0, INVITE_CODE_LENGTH)
  const next = Math.min(code.length, INVITE_CODE_LENGTH - 1)
  const cells = (places: readonly number[]) =>
    places.map((place) => (
      <Cell key={place} character={code.charAt(place)} active={focused && place === next} />
    ))
  return (
    <Box gap="$xs">
      <AppText size="$label" color="$textSecondary" {...A11Y_HIDDEN}>
        {label}
      </AppText>
      <Box testID={`${testID}-box`}>
        <Row alignItems="center" gap="$xs" {...A11Y_HIDDEN}>
          {cells(PLACES.slice(0, HALF))}
          <AppText color="$textTertiary">{DASH}</AppText>
          {cells(PLACES.slice(HALF))}
        </Row>
        {/* Over the cells lies the input that they show. */}
        <Input
          testID={testID}
          aria-label={label}
          position="absolute"
          top={0}
          bottom={0}
          left={0}
          right={0}
          opacity={UNSEEN}
          color="$transparent"
          selectionColor="transparent"
          style={[HIDDEN_CARET, TEXT_CURSOR]}
          caretHidden
          autoCapitalize="characters"
          autoCorrect={false}
          autoComplete="off"
          value={value}
          onChangeText={onChangeText}
          onSubmitEditing={onSubmitEditing}
          onFocus={() => setFocused(true)}
          onBlur={() => setFocused(false)}
        />
      </Box>
    </Box>
  )
}

function Cell({ character, active }: { character: string; active: boolean }) {
  return (
    <Box
      flex={1}
      maxW="$touch"
      height="$codeCellH"
      alignItems="center"
      justifyContent="center"
      bg="$surface"
      borderRadius="$control"
      borderWidth={borderWidth.hairline}
      borderColor={active ? '$brand' : '$inputBorder'}
      {...(active && INNER_RING)}
    >
      <AppText size="$titleM">{character}</AppText>
    </Box>
  )
}
