import { expect, jest, test } from '@jest/globals'
import { act, render, screen } from '@testing-library/react-native'
import { AccessibilityInfo, Platform } from 'react-native'
import { StatusBanner } from '@/shell/dock/StatusBanner'
import { AppText, LiveRegion } from '@/ui'
import { ChoiceChips } from '@/ui/controls/ChoiceChips'
import { FormBlock } from '@/ui/fields/FormBlock'
import { LiveNotice } from '@/ui/states/LiveNotice'

const Question = ({ asks }: { asks: string }) => <AppText>{asks}</AppText>

const Screen = ({ failure, offline }: { failure?: string; offline: boolean }) => (
  <>
    <LiveNotice text={failure} />
    <StatusBanner testID="bar" tone="warning" hidden={!offline} title="Offline" announce />
    <LiveRegion>
      <Question asks={offline ? 'Keep euros?' : 'Keep dollars?'} />
    </LiveRegion>
  </>
)

test('iPhones, which know no live regions, are told what to say once it stays', async () => {
  jest.useFakeTimers()
  const say = jest.mocked(AccessibilityInfo.announceForAccessibilityWithOptions)
  const { rerender } = await render(<Screen offline={false} />)
  const pause = () => act(() => jest.advanceTimersByTime(1000))
  // As on every key of an amount that is being typed.
  await rerender(<Screen offline={false} failure="Not" />)
  await rerender(<Screen offline={false} failure="Not saved" />)
  await pause()
  await rerender(<Screen offline failure="Not saved" />)
  await pause()
  await rerender(<Screen offline={false} />)
  await pause()
  jest.useRealTimers()
  const said = say.mock.calls.map(([text]) => text)
  expect(said).toEqual(
    Platform.OS === 'ios' ? ['Not saved', 'Offline', 'Keep euros?', 'Keep dollars?'] : [],
  )
})

test('readers hear what a choice is for, and VoiceOver no actions in English', async () => {
  await render(
    <FormBlock title="Тип">
      <ChoiceChips
        label="Счёт"
        items={[{ value: 'cash', label: 'Наличные', testID: 'cash' }]}
        value="cash"
        onChange={() => {}}
      />
    </FormBlock>,
  )
  screen.getByText('Тип', { includeHiddenElements: false })
  const { accessibilityActions, accessibilityHint } = screen.getByRole('radio', {
    name: 'Наличные',
  }).props
  expect(accessibilityHint).toBe('Счёт')
  expect(accessibilityActions).toEqual(Platform.OS === 'ios' ? undefined : [{ name: 'activate' }])
})
