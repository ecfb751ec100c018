import { beforeEach, expect, test, vi } from 'vitest'
import { i18n } from '@/i18n'
import type { DataQuestion } from '@/sync'
import { showAlert } from '@/ui/layers/alert'
import { answerConfirm, pendingConfirm, showConfirm } from '@/ui/layers/confirmStore'
import { askAboutData } from './dataQuestion'

vi.mock('@/ui/layers/alert', () => ({ showAlert: vi.fn() }))

const ask = (question: DataQuestion) => askAboutData(question, i18n.t)

beforeEach(() => i18n.changeLanguage('en'))

test('every choice has its button, and the question can’t be passed over', async () => {
  const currencies = { accountCurrency: 'EUR', localCurrency: 'RSD' }
  const choices = ['keep', 'replace', 'leave'] as const
  for (const [at, choice] of choices.entries()) {
    const answer = ask({ kind: 'replace-only', ...currencies, choices })
    const [, body, buttons, options] = vi.mocked(showAlert).mock.lastCall ?? []
    expect(body).toContain('The account uses EUR, this device uses RSD.')
    expect(buttons?.map(({ text }) => text)).toEqual([
      'Move into the account',
      'Take the account data',
      'Leave as is and sign out',
    ])
    expect(options).toEqual({ cancelable: false })
    buttons?.[at]?.onPress?.()
    expect(await answer).toBe(choice)
  }
})

test.each([
  ['is dropped', () => answerConfirm(pendingConfirm.get()?.buttons[1]), 'replace'],
  ['stays', () => answerConfirm(pendingConfirm.get()?.buttons[0]), 'leave'],
  [
    'stays when another question takes the place of this one',
    () => showConfirm({ testID: 'other', title: '', buttons: [] }),
    'leave',
  ],
])('what somebody else has not sent yet %s', async (_what, press, choice) => {
  const answer = ask({ kind: 'unsent', count: 3, choices: ['leave', 'replace'] })
  expect(pendingConfirm.get()?.title).toBe('3 unsent records on this device')
  press()
  expect(await answer).toBe(choice)
})
