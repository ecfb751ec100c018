const { readFileSync } = require('node:fs')
const { join } = require('node:path')
const { getDefaultConfig } = require('expo/metro-config')

const config = getDefaultConfig(__dirname)

// The bundler keeps what it made of each file, with the build's settings written in. It doesn't see
// when those change, so every set of settings gets a cache of its own.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'))
if (settings.length > 0) config.cacheVersion = JSON.stringify(settings.sort())

/** What Kavro's libraries bring along and Kavro never uses: a module, and the imports it loses. */
const LEFT_OUT = {
  // Error texts in fifty languages, which are never shown, and schemas in another form.
  'zod/v4/core/index.js': ['../locales/index.js', './compile.js', './json-schema-generator.js'],
  'zod/v4/classic/external.js': ['../locales/index.js', './from-json-schema.js'],
  // Other databases, changes of the schema, and migrations, which the phones' engine can't even
  // compile.
  'kysely/dist/esm/index.js': [
    './dialect/mssql/',
    './dialect/mysql/',
    './dialect/postgres/',
    './migration/',
    './plugin/camel-case/',
    './plugin/deduplicate-joins/',
    './plugin/handle-empty-in-lists/',
    './plugin/parse-json-results/',
    './schema/',
  ],
  'kysely/dist/esm/kysely.js': ['./schema/'],
  'kysely/dist/esm/dialect/sqlite/sqlite-introspector.js': ['../../migration/'],
  // Files that travel beside the rows.
  '@powersync/common/lib/index.js': ['./attachments/'],
  // The database without a worker.
  '@powersync/web/lib/db/adapters/wa-sqlite/WASQLiteOpenFactory.js': [
    '../../../worker/db/MultiDatabaseServer.js',
  ],
  // Pictures that are read from text.
  'react-native-svg/lib/module/ReactNativeSVG.web.js': ['./xml', './deprecated'],
  // Routes that are written as objects, and navigators for all platforms alike.
  'expo-router/build/react-navigation/core/index.js': ['./StaticNavigation'],
  'expo-router/build/react-navigation/native/index.js': ['./createStaticNavigation'],
  'expo-router/build/exports.js': ['./standard-navigation'],
  // Long lists. A screen that imports one by its name still gets it.
  'react-native-web/dist/index.js': [
    './exports/FlatList',
    './exports/SectionList',
    './exports/VirtualizedList',
  ],
  'react-native-web/dist/vendor/react-native/Animated/Animated.js': [
    './components/AnimatedFlatList',
    './components/AnimatedSectionList',
  ],
}

const leftOut = new Map()
for (const [module, imports] of Object.entries(LEFT_OUT)) {
  const path = join(__dirname, 'node_modules', module)
  const text = readFileSync(path, 'utf8')
  const gone = imports.find((name) => !text.includes(name))
  if (gone) throw new Error(`${module} has changed and no longer imports ${gone}: see LEFT_OUT`)
  leftOut.set(path, imports)
}

config.resolver.resolveRequest = (context, name, platform) => {
  const imports = leftOut.get(context.originModulePath) ?? []
  return imports.some((start) => name.startsWith(start))
    ? { type: 'empty' }
    : context.resolveRequest(context, name, platform)
}

// A module runs when something of it is first used, not when the app starts.
const { getTransformOptions } = config.transformer
config.transformer.getTransformOptions = async (...args) => {
  const options = await getTransformOptions(...args)
  return { ...options, transform: { ...options.transform, inlineRequires: true } }
}

// Russian texts travel as they are: as escapes they would be three times as long.
config.transformer.minifierConfig.output.ascii_only = false

module.exports = config
