import { expect, it } from 'vitest'
import { reportTimeZone, sameReportTimeZone } from './timeZones'

it.each([
  ['utc', 'UTC'],
  ['Etc/UTC', 'UTC'],
  ['GMT-0', 'UTC'],
  ['etc/zulu', 'UTC'],
  ['Greenwich', 'UTC'],
  ['America/Argentina/Buenos_Aires', 'America/Argentina/Buenos_Aires'],
  ['Etc/GMT+3', null],
  ['SystemV/AST4', null],
  ['EST5EDT', null],
  [`Area/${'x'.repeat(60)}`, null],
  ['', null],
  [undefined, null],
])('sends the zone %s as %s', (name, sent) => {
  expect(reportTimeZone(name)).toBe(sent)
})

const WINTER = new Date('2026-01-15T12:00:00Z')

it.each([
  ['Asia/Calcutta', 'Asia/Kolkata', true],
  // They agree in winter only.
  ['Europe/London', 'UTC', false],
  ['Middle/Earth', 'UTC', false],
])('compares the clocks of %s and %s: %s', (a, b, same) => {
  expect(sameReportTimeZone(a, b, WINTER)).toBe(same)
})
