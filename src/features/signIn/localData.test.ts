import { beforeEach, expect, test, vi } from 'vitest'
import { i18n } from '@/i18n'
import * as sync from '@/sync'
import { type AlertButton, showAlert } from '@/ui/layers/alert'
import { answerConfirm, pendingConfirm, showConfirm } from '@/ui/layers/confirmStore'
import { settleSignIn } from './localData'

vi.mock('@/sync')
vi.mock('@/ui/layers/alert', () => ({ showAlert: vi.fn() }))

const result = {
  user: { id: 'ann', email: 'ann@kavro.test', createdAt: '' },
  account: { hasData: true, mainCurrency: 'EUR' },
}
const settle = () => settleSignIn(result, i18n.t)

/** What the user is asked, and the buttons they may press. */
async function question() {
  await vi.waitFor(() => expect(showAlert).toHaveBeenCalled())
  const [title = '', , buttons = [], options] = vi.mocked(showAlert).mock.lastCall ?? []
  return { title, buttons, options }
}
const press = (buttons: readonly AlertButton[], text: string) =>
  buttons.find((button) => button.text === text)?.onPress?.()

beforeEach(async () => {
  vi.resetAllMocks()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await i18n.changeLanguage('en')
  vi.mocked(sync.prepareAttachment).mockResolvedValue('migrate')
})

test.each([
  [{ kind: 'nothing-to-migrate' }, sync.discardAutoseedAndConnect, ['ann']],
  [{ kind: 'migrate' }, sync.migrateAndConnect, ['ann']],
] as const)('%j needs no question', async (plan, road, args) => {
  vi.mocked(sync.planAfterLogin).mockResolvedValue(plan)
  expect(await settle()).toBe('signed-in')
  expect(road).toHaveBeenCalledWith(...args)
  expect(showAlert).not.toHaveBeenCalled()
})

const CHOICE = { kind: 'choice', accountCurrency: 'EUR' } as const
const OTHER_CURRENCY = {
  kind: 'replace-only',
  accountCurrency: 'EUR',
  localCurrency: 'RSD',
} as const
const STRANGERS = { kind: 'undecidable', reason: 'foreign-rows' } as const

test.each([
  [CHOICE, 'Move into the account', sync.migrateAndConnect, ['ann', true], 'signed-in'],
  [CHOICE, 'Take the account data', sync.replaceLocalAndConnect, ['ann'], 'signed-in'],
  [OTHER_CURRENCY, 'Take the account data', sync.replaceLocalAndConnect, ['ann'], 'signed-in'],
  [OTHER_CURRENCY, 'Leave as is and sign out', sync.signOut, [], 'signed-out'],
  [STRANGERS, 'Leave as is and sign out', sync.signOut, [], 'signed-out'],
] as const)('%j, answered "%s"', async (plan, answer, road, args, outcome) => {
  vi.mocked(sync.planAfterLogin).mockResolvedValue(plan)
  let finish = () => {}
  vi.mocked(road).mockReturnValue(new Promise<void>((resolve) => (finish = resolve)))
  const settled = vi.fn()
  const settling = settle().then(settled)

  const { buttons, options } = await question()
  expect(options).toEqual({ cancelable: false })
  press(buttons, answer)
  await new Promise(setImmediate)
  expect(settled).not.toHaveBeenCalled()
  finish()
  await settling
  expect(settled).toHaveBeenCalledWith(outcome)
  expect(road).toHaveBeenCalledExactlyOnceWith(...args)
})

test.each([
  ['is dropped', () => answerConfirm(pendingConfirm.get()?.buttons[1]), 'signed-in'],
  ['stays', () => answerConfirm(pendingConfirm.get()?.buttons[0]), 'signed-out'],
  [
    'stays when another question takes the place of this one',
    () => showConfirm({ testID: 'other', title: '', buttons: [] }),
    'signed-out',
  ],
])('what somebody else has not sent yet %s', async (_what, answer, outcome) => {
  vi.mocked(sync.prepareAttachment).mockResolvedValue('wipe-blocked')
  vi.mocked(sync.uploadQueueCount).mockResolvedValue(3)
  const settling = settle()
  await vi.waitFor(() =>
    expect(pendingConfirm.get()?.title).toBe('3 unsent records on this device'),
  )
  answer()
  expect(await settling).toBe(outcome)
  const wipes = vi.mocked(sync.discardForeignQueueAndConnect).mock.calls
  expect(wipes).toEqual(outcome === 'signed-in' ? [['ann', 3]] : [])
  expect(sync.signOut).toHaveBeenCalledTimes(outcome === 'signed-in' ? 0 : 1)
})

test.each([
  [false, 1],
  [true, 0],
])('after a failure the session goes only if nothing was settled (%s)', async (settled, outs) => {
  vi.mocked(sync.planAfterLogin).mockRejectedValue(new Error('disk'))
  vi.mocked(sync.isSignInSettled).mockResolvedValue(settled)
  await expect(settle()).rejects.toThrow('disk')
  expect(sync.signOut).toHaveBeenCalledTimes(outs)
})
