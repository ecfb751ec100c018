import { defineConfig } from 'vitest/config'

/** The browser edition, driven in real Chromium. Needs `npm run build`. */
export default defineConfig({
  test: {
    include: ['testing/browser/**/*.test.ts'],
    globalSetup: 'testing/browser/globalSetup.ts',
    testTimeout: 30_000,
    hookTimeout: 60_000,
  },
})
