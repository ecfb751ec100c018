/*
 * Runs the opening, leaving and losing of a shared space against a test database and stubbed
 * storage. Most tests choose or enter a space, change the membership or the owner, and then call
 * restart to see what the stored choice leads to. The scope, the closing notice and the space
 * found at the start are read from module-level stores, so the order of owner changes and awaits
 * matters in these tests.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { stubStorage } from '../../../testing/data/storage'
import { NotFoundError } from '../access/errors'
import { agreementCheckpoint } from '../contributions/agreementCheckpoint'
import { db } from '../database'
import { forgetOwner, localOwner } from '../owner/owner'
import { activeScope, PERSONAL_SCOPE, type Scope } from '../scope/scope'
import { noteSpaceUnsent } from '../signals/unsentWrites'
import {
  chooseScope,
  closedSpace,
  enterSpace,
  markActiveSpaceClosed,
  restoreScopeOnBoot,
  spaceAtStart,
} from './openSpace'

let data: TestData
let space: Scope & { kind: 'space' }

beforeEach(async () => {
  stubStorage()
  data = await openTestData()
  space = { kind: 'space', spaceId: await data.addSpace() }
})
afterEach(async () => {
  vi.unstubAllGlobals()
  // The checkpoint is a module-level store; left true, it would let the next test's enterSpace
  // create an account at once.
  agreementCheckpoint.set(false)
  await data.close()
})

/**
 * There is no where clause, so this revokes each membership in the test database.
 */
const leaveSpace = () => db.updateTable('spaceMembers').set({ revokedAt: new Date() }).execute()

/** The next start of the app, by this owner or another. */
async function restart(owner = data.ownerId): Promise<void> {
  // The owner goes and comes back so that the in-memory notice and start space are dropped, and
  // the start has to rely on what was stored.
  forgetOwner()
  localOwner.set(owner)
  await restoreScopeOnBoot()
}

test('the next start opens the space that its owner chose', async () => {
  await chooseScope(space, 'Home')
  await restart('someone-else')
  expect(activeScope.get()).toEqual(PERSONAL_SCOPE)
  await restart()
  expect(activeScope.get()).toEqual(space)
})

test('whoever signs in during a start does not get the space of the one before', async () => {
  await chooseScope(space, 'Home')
  // Not awaited on purpose: restoreScopeOnBoot has already read the first owner and is waiting for
  // the stored scope when the next line replaces that owner. Its check after the wait then ends
  // the start before it activates or announces anything.
  const starting = restart()
  localOwner.set('someone-else')
  await starting
  expect([activeScope.get(), closedSpace.get()]).toEqual([PERSONAL_SCOPE, null])
})

test('screens know the space from the first frame on, and only its member’s', async () => {
  await restart()
  expect(spaceAtStart.get()?.id).toBe(space.spaceId)
  await restart('someone-else')
  expect(spaceAtStart.get()).toBeNull()
  await leaveSpace()
  await restart()
  expect(spaceAtStart.get()).toBeNull()
})

test('a space lost meanwhile is announced once, with what never reached it', async () => {
  await chooseScope(space, 'Home')
  await leaveSpace()
  await noteSpaceUnsent(
    [{ table: 'accounts', id: 'a', data: { space_id: space.spaceId } }],
    async () => null,
  )

  await restart()
  expect(activeScope.get()).toEqual(PERSONAL_SCOPE)
  // The start does not wait for takeSpaceUnsent: the notice first appears with unsent false and is
  // replaced once the stored note has been read.
  await vi.waitFor(() =>
    expect(closedSpace.get()).toEqual({ spaceId: space.spaceId, name: 'Home', unsent: true }),
  )
  // The previous start saved the personal scope in place of the lost space, so this one finds
  // nothing to announce.
  await restart()
  expect(closedSpace.get()).toBeNull()
})

test('the notice of a space lost on the screen lasts until the user goes back to their own data', async () => {
  const other: Scope = { kind: 'space', spaceId: await data.addSpace() }
  await chooseScope(space, 'Home')
  markActiveSpaceClosed()
  const notice = { spaceId: space.spaceId, name: 'Home', unsent: false }
  expect(closedSpace.get()).toEqual(notice)
  expect(activeScope.get()).toEqual(space)

  // Another space is neither the personal scope nor the lost space, so chooseScope keeps the
  // notice.
  await chooseScope(other)
  expect(closedSpace.get()).toEqual(notice)
  await chooseScope(PERSONAL_SCOPE)
  expect(closedSpace.get()).toBeNull()
})

test('whoever is let into a lost space again sees the space, not that it is lost', async () => {
  await chooseScope(space, 'Home')
  markActiveSpaceClosed()
  await enterSpace({ id: space.spaceId, name: 'Home' })
  expect([activeScope.get(), closedSpace.get()]).toEqual([space, null])
})

test('a space gets its first rows on entry, its account only after the first download', async () => {
  const count = async (table: 'categories' | 'accounts') =>
    (await db.selectFrom(table).select('id').execute()).length

  await enterSpace({ id: space.spaceId, name: 'Home' })
  // enterSpace seeds the categories directly, but prepareSpaceAccount returns early while the
  // checkpoint is false. The restart below runs the same step with it true.
  expect([await count('categories'), await count('accounts')]).toEqual([28, 0])
  agreementCheckpoint.set(true)
  await restart()
  expect(await count('accounts')).toBe(1)
})

test('a space that is not the user’s cannot be entered', async () => {
  const { id } = await data.add('spaces')
  // The error comes from seeding, which enterSpace runs first and does not catch, so the scope is
  // never switched. The same failure inside prepareSpace would only be logged.
  await expect(enterSpace({ id, name: 'Theirs' })).rejects.toThrow(NotFoundError)
  expect(activeScope.get()).toEqual(PERSONAL_SCOPE)
})
