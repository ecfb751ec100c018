import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { SpaceRecord } from '@/data/schema/records'
import { createMembershipWait, MEMBERSHIP_WAIT_MS } from './membershipWait'

const space = (id: string): SpaceRecord => ({
  id,
  ownerUserId: 'ann',
  name: 'Home',
  currency: 'EUR',
  createdAt: new Date(0),
  updatedAt: new Date(0),
  deletedAt: null,
})

const enter = vi.fn<(space: SpaceRecord) => Promise<void>>()
let wait: ReturnType<typeof createMembershipWait>

beforeEach(() => {
  vi.useFakeTimers()
  enter.mockReset().mockResolvedValue()
  wait = createMembershipWait(enter)
  wait.see(null)
})
afterEach(() => vi.useRealTimers())

it('enters the awaited space once, whenever it comes, and no other', async () => {
  wait.start('ours')
  wait.see(space('other'))
  vi.advanceTimersByTime(MEMBERSHIP_WAIT_MS)
  expect([wait.state.get(), enter.mock.calls.length]).toEqual(['failed', 0])

  const ours = space('ours')
  wait.see(ours)
  wait.see({ ...ours, name: 'Renamed' })
  expect(enter.mock.calls).toEqual([[ours]])
  await vi.advanceTimersByTimeAsync(MEMBERSHIP_WAIT_MS)
  expect(wait.state.get()).toBe('entered')
})

it('gives a retry the full time again', () => {
  wait.start('ours')
  vi.advanceTimersByTime(MEMBERSHIP_WAIT_MS)
  wait.start()
  vi.advanceTimersByTime(MEMBERSHIP_WAIT_MS - 1)
  expect(wait.state.get()).toBe('waiting')
  vi.advanceTimersByTime(1)
  expect(wait.state.get()).toBe('failed')
})

it('tries to enter again when asked to, or when the space changes', async () => {
  enter.mockRejectedValue(new Error('disk'))
  const ours = space('ours')
  wait.see(ours)
  await vi.advanceTimersByTimeAsync(0)
  wait.see(ours)
  expect([wait.state.get(), enter.mock.calls.length]).toEqual(['failed', 1])
  wait.see({ ...ours })
  await vi.advanceTimersByTimeAsync(0)
  wait.start()
  expect(enter).toHaveBeenCalledTimes(3)
})

it('has no form for a member, until they have left', () => {
  const member = createMembershipWait(enter)
  member.see(space('ours'))
  expect(member.state.get()).toBe('member')
  member.see(null)
  expect(member.state.get()).toBe('idle')
})

it('enters a space that comes unasked, but not the one that was there', () => {
  wait.see(space('ours'))
  // The answer that named it comes later.
  wait.start('ours')
  expect(enter).toHaveBeenCalledOnce()
  const member = createMembershipWait(enter)
  member.see(space('ours'))
  expect(enter).toHaveBeenCalledOnce()
  member.start('ours')
  expect(enter).toHaveBeenCalledTimes(2)
})
