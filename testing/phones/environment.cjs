const { testEnvironment } = require('jest-expo/jest-preset')

// Jest gives its workers half a second to end. Node takes longer to clear away, piece by piece, what
// the whole app leaves in memory; so they leave without that. Jest's own process has no `send`, and
// tells by then how the tests have ended.
if (process.send) process.once('exit', () => process.exit())

module.exports = require(testEnvironment)
