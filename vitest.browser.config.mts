import { defineConfig } from 'vitest/config'

/** The browser edition, driven in real Chromium. Needs `npm run build`. */
export default defineConfig({
  test: {
    include: ['testing/browser/**/*.test.ts'],
    globalSetup: ['testing/tempFolder.ts', 'testing/browser/globalSetup.ts'],
    // Every page is a whole browser process: more files at once only make each other wait.
    maxWorkers: 3,
    testTimeout: 60_000,
    hookTimeout: 60_000,
    expect: { poll: { timeout: 15_000 } },
  },
})
