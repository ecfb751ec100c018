// Expo's tools, kept off the network: no telemetry, no look-ups.
import { spawnSync } from 'node:child_process'

const env = { ...process.env, EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' }
const run = spawnSync('npx', ['expo', ...process.argv.slice(2)], {
  env,
  stdio: 'inherit',
  shell: process.platform === 'win32',
})
process.exit(run.status ?? 1)
