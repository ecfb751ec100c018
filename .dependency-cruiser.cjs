/** The folders of src form one line; each imports only from those before it. */
const LINE = [
  'core',
  'platform',
  'i18n',
  'services',
  'data',
  'sync',
  'ui',
  'shell',
  'features',
  'routes',
]

const oneWay = LINE.slice(0, -1).map((folder, index) => ({
  name: `${folder}-comes-first`,
  comment: `src/${folder} may not import from a folder that comes after it: move the piece down.`,
  severity: 'error',
  from: { path: `^src/${folder}/` },
  to: { path: `^src/(${LINE.slice(index + 1).join('|')})/` },
}))

module.exports = {
  forbidden: [
    ...oneWay,
    {
      name: 'core-through-its-index',
      comment: "Take the core's names from '@/core'.",
      severity: 'error',
      from: { pathNot: '^(src/core|scripts|testing)/' },
      to: { path: '^src/core/(?!index\\.ts$)' },
    },
    {
      name: 'core-stands-alone',
      comment: 'The core is shared with the service: only zod from outside.',
      severity: 'error',
      from: { path: '^src/core/', pathNot: '\\.test\\.ts$' },
      to: { dependencyTypes: ['npm', 'npm-dev', 'core', 'unknown'], pathNot: 'node_modules/zod/' },
    },
    {
      name: 'product-without-test-code',
      severity: 'error',
      from: { path: '^src/', pathNot: '\\.test\\.tsx?$' },
      to: { path: '^(testing|scripts)/' },
    },
    {
      name: 'no-circles',
      severity: 'error',
      from: {},
      to: { circular: true, viaOnly: { dependencyTypesNot: ['type-only'] } },
    },
  ],
  options: {
    doNotFollow: { path: 'node_modules' },
    tsPreCompilationDeps: true,
    tsConfig: { fileName: 'tsconfig.json' },
    enhancedResolveOptions: {
      extensions: ['.ts', '.tsx', '.js', '.json'],
      exportsFields: ['exports'],
      conditionNames: ['import', 'require', 'node', 'default', 'types'],
    },
  },
}
