import { fileURLToPath } from 'node:url'
import { defineConfig } from 'vitest/config'

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

export default defineConfig({
  resolve: {
    // Node takes its own twin of a platform file first, then the browser's.
    extensions: ['.node.ts', '.web.tsx', '.web.ts', '.tsx', '.ts', '.mjs', '.js', '.json'],
    alias: [
      { find: /^@\//, replacement: here('./src/') },
      { find: /^react-native$/, replacement: 'react-native-web' },
    ],
  },
  define: { __DEV__: 'true' },
  test: {
    include: ['src/**/*.test.{ts,tsx}', 'testing/**/*.test.ts'],
    exclude: ['testing/browser/**', 'node_modules/**'],
    // Some tests start processes of their own, which takes long on a busy machine.
    testTimeout: 30_000,
    hookTimeout: 30_000,
    globalSetup: 'testing/tempFolder.ts',
    setupFiles: 'testing/patientWaits.ts',
    server: { deps: { inline: [/react-native/, /expo/] } },
  },
})
