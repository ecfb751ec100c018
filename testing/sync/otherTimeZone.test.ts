import { expect, test, vi } from 'vitest'
import { nextAgreementPeriodStart } from '@/core'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { localDayOf } from '@/i18n'
import { startService } from '../service/server'
import { inStep, openTwoDevices } from './household'

vi.setConfig({ testTimeout: 180_000 })

test('what repeats post on the 1st lies in its month two hours further west, too', async () => {
  const service = await startService({ rateDays: 1 })
  const { phone, laptop, cash, sharedAccount } = await openTwoDevices(service)
  const first = nextAgreementPeriodStart(localDayOf(new Date()))
  const rent = {
    amount: 800,
    currency: 'EUR',
    accountId: cash,
    rrule: 'FREQ=MONTHLY;BYMONTHDAY=1',
    nextDate: first,
    autoPost: true,
  }
  await phone.run('createRecurringTransaction', { ...rent, type: 'expense' })
  const share = { ...rent, type: 'contribution', targetAccountId: sharedAccount } as const
  await phone.run('createRecurringTransaction', share)
  await inStep(phone, laptop)

  // At eight in the morning: what is posted counts at once.
  const morning = Date.parse(`${first}T08:00+02:00`) - Date.now()
  await phone.restart({ TZ: 'Etc/GMT-2', DEVICE_CLOCK: String(morning) })
  await laptop.restart({ TZ: 'Etc/GMT' })
  await phone.run('runRecurringCatchUpOnce')
  await inStep(phone, laptop)
  const month = { start: first, end: nextAgreementPeriodStart(first) }
  for (const device of [phone, laptop]) {
    expect(await device.run('transactionsWithin', month, PERSONAL_SCOPE)).toHaveLength(2)
  }

  await Promise.all([phone.close(), laptop.close()])
  await service.close()
})
