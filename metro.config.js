const { getDefaultConfig } = require('expo/metro-config')

const config = getDefaultConfig(__dirname)

// The bundler keeps what it made of each file, with the build's settings written in. It doesn't see
// when those change, so every set of settings gets a cache of its own.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'))
if (settings.length > 0) config.cacheVersion = JSON.stringify(settings.sort())

/** Parts of libraries that Kavro doesn't use but would carry along, as the library imports them. */
const LEFT_OUT = [
  // Error texts in fifty languages; they are never shown.
  ['zod', '../locales/index.js'],
  // Migrations from a folder, loaded in a way that the phones' engine can't even compile.
  ['kysely', './migration/file-migration-provider.js'],
]

config.resolver.resolveRequest = (context, name, platform) => {
  const folders = context.originModulePath.split(/[\\/]/)
  const isLeftOut = LEFT_OUT.some(([library, file]) => name === file && folders.includes(library))
  return isLeftOut ? { type: 'empty' } : context.resolveRequest(context, name, platform)
}

module.exports = config
