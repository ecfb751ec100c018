import { expect, test } from 'vitest'
import { type ClientInfo, formatClientInfo, parseClientInfo } from './clientInfo'

const unknown: ClientInfo = {
  platform: null,
  osVersion: null,
  appVersion: null,
  deviceModel: null,
}

test('a description survives the header', () => {
  const phone: ClientInfo = {
    platform: 'ios',
    osVersion: '18.1',
    appVersion: '1.2.3',
    deviceModel: 'iPhone 15=Pro',
  }
  expect(formatClientInfo(phone)).toBe('kind=ios;os=18.1;app=1.2.3;model=iPhone 15=Pro')
  expect(parseClientInfo(formatClientInfo(phone))).toEqual(phone)
  expect(formatClientInfo({ ...unknown, platform: 'web' })).toBe('kind=web')
  expect(formatClientInfo(unknown)).toBe('')
})

test.each<[string | undefined, Partial<ClientInfo>]>([
  [undefined, {}],
  [' KIND = web ;kind=ios', { platform: 'web' }],
  ['kind=Android;os=14', { osVersion: '14' }],
  ['kind=web;os=14b;app=2.0', { platform: 'web', appVersion: '2.0' }],
  ['=web;web;kind=ios;colour=red', { platform: 'ios' }],
  ['model=café;app=1', { appVersion: '1' }],
  [`kind=web;x=${'a'.repeat(245)}`, { platform: 'web' }],
  [`kind=web;x=${'a'.repeat(246)}`, {}],
])('reads %j', (header, expected) => {
  expect(parseClientInfo(header)).toEqual({ ...unknown, ...expected })
})
