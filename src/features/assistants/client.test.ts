/*
 * Pins down which return addresses the browser may follow, and how a client's own name is cleaned.
 */
import { expect, test } from 'vitest'
import { clientNameLine } from './clientName'
import { safeClientRedirect } from './clientRedirect'

// An accepted address comes back normalized, with a lower-case host and without the default port
// 443. A host that merely begins with "localhost" isn't the user's own machine.
test.each([
  ['HTTPS://Claude.ai:443/back?code=1', 'https://claude.ai/back?code=1'],
  ['http://localhost:3000/back', 'http://localhost:3000/back'],
  ['http://127.0.0.1/', 'http://127.0.0.1/'],
  ['http://[::1]:1/', 'http://[::1]:1/'],
  ['http://claude.ai/', null],
  ['http://localhost.claude.ai/', null],
  ['https://claude.ai@evil.example/', null],
  ['https://:secret@evil.example/', null],
  ['javascript://localhost/%0Aalert(1)', null],
  ['data:text/html,hello', null],
  ['/back', null],
  ['', null],
])('the return address %s leads to %s', (address, target) => {
  expect(safeClientRedirect(address)).toBe(target)
})

// U+200B isn't whitespace to `\s`, so it vanishes without leaving a space.
test.each([
  ['Claude\r\n\u2028\u00a0 Verified', 'Claude Verified'],
  ['\u202eedualC\u200b\u3164\u2800', 'edualC'],
  [' \t\u2060 ', ''],
])('the name %j reads as %j', (name, line) => {
  expect(clientNameLine(name)).toBe(line)
})
