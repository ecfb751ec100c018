import { expect, test } from 'vitest'
import { startService } from '../service/server'
import { addAccount, eventually, inStep, signedIn } from './household'
import { invite, openSharedHome } from './sharedHome'

test('whoever left a shared budget agrees anew, though another device of theirs slept through it', {
  timeout: 180_000,
}, async () => {
  const service = await startService({ rateDays: 1 })
  const { ben, places, spaceId } = await openSharedHome(service)
  const devices = places.map(({ device }) => device)
  const [ann, , tablet] = devices
  if (!ann || !tablet) throw new Error('a device is missing')
  const watch = await signedIn(service, 'watch', ben.email)

  const fromAccountId = await addAccount(tablet, 'Card')
  const agreeOn = async (amountMinor: number) => {
    const [shared] = await eventually(async () => {
      const sql = `SELECT id FROM accounts WHERE space_id = '${spaceId}'`
      const accounts = await tablet.run('query', sql)
      expect(accounts).toHaveLength(1)
      return accounts
    })
    const accounts = { fromAccountId, targetAccountId: String(shared?.id) }
    const answer = { spaceId, amountMinor, today: new Date(), postThisMonth: true, ...accounts }
    return tablet.run('saveContributionAgreement', answer)
  }
  const templates = () =>
    watch.run('query', 'SELECT id, amount, deleted_at FROM recurring_transactions ORDER BY amount')
  const contributions = () =>
    watch.run('query', 'SELECT * FROM transactions WHERE contribution_id IS NOT NULL ORDER BY id')

  const first = await agreeOn(300)
  await inStep(tablet, watch)
  const given = await contributions()
  expect(given).toHaveLength(2)

  watch.setOnline(false)
  await tablet.run('leaveSpace', spaceId)
  await eventually(async () =>
    expect(service.control.rows({ table: 'recurring_transactions' })).toMatchObject([
      { id: first.templateId, deleted_at: expect.any(String) },
    ]),
  )
  await invite(spaceId, ann, tablet)
  const second = await agreeOn(500)
  expect(second.postedThisMonth).toMatchObject({ posted: false })
  watch.setOnline(true)
  await inStep(tablet, watch)
  expect(await templates()).toEqual([
    { id: first.templateId, amount: 300, deleted_at: expect.any(String) },
    { id: second.templateId, amount: 500, deleted_at: null },
  ])
  expect(await contributions()).toEqual(given)
  expect(await watch.run('refusals')).toEqual([])

  await Promise.all([...devices, watch].map((device) => device.close()))
  await service.close()
})
