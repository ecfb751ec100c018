// The phones' own files, under the toolkit's test runner: `npm run test:phones`. All else is tested
// by Vitest.

/** What no phone here can bring. */
const STAND_INS = {
  // Its package only tells where to import it from, not where to require it.
  '^@powersync/node$': '<rootDir>/node_modules/@powersync/node/lib/index.js',
  '^expo-crypto$': '<rootDir>/testing/phones/crypto.ts',
}

/** Packages that are written for Node already, and take long to go through. */
const AS_THEY_ARE = ['better-sqlite3', 'react-test-renderer', '@babel', 'jest']

const edition = (platform) => {
  const { watchPlugins: _forRoot, ...preset } = require(`jest-expo/${platform}/jest-preset.js`)
  const [babelJest, options] = preset.transform['\\.[jt]sx?$']
  const babel = [babelJest, { ...options, presets: ['babel-preset-expo'] }]
  return {
    ...preset,
    displayName: platform,
    testMatch: ['<rootDir>/testing/phones/**/*.test.tsx'],
    moduleNameMapper: { ...STAND_INS, ...preset.moduleNameMapper },
    transform: { ...preset.transform, '\\.[jt]sx?$': babel, '\\.mjs$': babel },
    transformIgnorePatterns: [`/node_modules/(${AS_THEY_ARE.join('|')})/`],
    setupFiles: [...preset.setupFiles, '<rootDir>/testing/phones/setup.ts'],
    setupFilesAfterEnv: ['<rootDir>/testing/phones/patientWaits.ts'],
  }
}

module.exports = { projects: [edition('ios'), edition('android')], testTimeout: 120_000 }
