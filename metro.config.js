const { getDefaultConfig } = require('expo/metro-config')

const config = getDefaultConfig(__dirname)

// The bundler keeps what it made of each file, with the build's settings written in. It doesn't see
// when those change, so every set of settings gets a cache of its own.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'))
if (settings.length > 0) config.cacheVersion = JSON.stringify(settings.sort())

module.exports = config
