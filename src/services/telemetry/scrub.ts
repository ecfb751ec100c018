import { ERROR_TYPES } from './errorTypes'
import { routeTemplate } from './routes'
import { holdsUuid, isCodeFile, scrubCodeLocation, scrubMessage, scrubPackage } from './scrubText'

/*
 * A crash report is built anew from what is listed here; whatever else the crash client collects
 * stays on the device. Any surprise while building it drops the report whole.
 */

const EVENT_KEYS = [
  'event_id',
  'timestamp',
  'platform',
  'level',
  'release',
  'dist',
  'environment',
  'type',
  'start_timestamp',
]
const SDK_KEYS = ['name', 'version', 'integrations', 'packages']
const MECHANISM_KEYS = [
  'type',
  'handled',
  'synthetic',
  'exception_id',
  'parent_id',
  'source',
  'is_exception_group',
]
const FRAME_KEYS = [
  'filename',
  'function',
  'module',
  'lineno',
  'colno',
  'in_app',
  'abs_path',
  'platform',
  'instruction_addr',
  'package',
  'symbol_addr',
  'image_addr',
  'debug_id',
]
const IMAGE_KEYS = [
  'type',
  'debug_id',
  'code_id',
  'code_file',
  'debug_file',
  'image_addr',
  'image_size',
  'image_vmaddr',
  'arch',
  'uuid',
]
const LOCATION_KEYS = ['filename', 'abs_path', 'module', 'code_file', 'debug_file']
const CONTEXT_KEYS = {
  os: ['name', 'version', 'build', 'kernel_version', 'rooted'],
  device: [
    'family',
    'model',
    'model_id',
    'brand',
    'manufacturer',
    'arch',
    'simulator',
    'orientation',
  ],
  app: ['app_version', 'app_build', 'build_type', 'app_identifier'],
  runtime: ['name', 'version'],
}

type Fields = Record<string, unknown>

/**
 * The crash report that may be sent; null drops it. Reports come from clients of several platforms
 * whose types differ, so they are read as plain records.
 */
export function scrubSentryEvent<Report>(report: Report): Report | null
export function scrubSentryEvent(report: unknown): unknown {
  if (typeof report !== 'object' || report === null) return null
  try {
    return scrubReport(fieldsOf(report))
  } catch {
    return null
  }
}

/** Only moves between screens are kept, and only by the names of the screens; null drops the rest. */
export function scrubBreadcrumb<Crumb>(crumb: Crumb): Crumb | null
export function scrubBreadcrumb(crumb: unknown): unknown {
  const { category, type, level, timestamp, data } = fieldsOf(crumb)
  if (category !== 'navigation') return null
  const { from, to } = fieldsOf(data)
  return {
    category,
    ...(typeof type === 'string' && { type }),
    ...(typeof level === 'string' && { level }),
    ...(typeof timestamp === 'number' && { timestamp }),
    data: { from: routeTemplate(from), to: routeTemplate(to) },
  }
}

function scrubReport(report: Fields): Fields {
  const clean = only(report, EVENT_KEYS)
  clean.sdk = { ...only(report.sdk, SDK_KEYS), settings: { infer_ip: 'never' } }

  const { images } = fieldsOf(report.debug_meta)
  if (Array.isArray(images)) clean.debug_meta = { images: images.map(scrubImage) }

  const { values } = fieldsOf(report.exception)
  if (values) clean.exception = { values: listOf(values).map(scrubException) }

  if ('message' in report) clean.message = scrubMessage(report.message)
  if (report.logentry) {
    clean.logentry = { message: scrubMessage(fieldsOf(report.logentry).message) }
  }
  if (Array.isArray(report.breadcrumbs)) {
    clean.breadcrumbs = report.breadcrumbs.map((crumb) => scrubBreadcrumb(crumb)).filter(Boolean)
  }
  if (typeof report.transaction === 'string') clean.transaction = routeTemplate(report.transaction)

  const { platform } = fieldsOf(report.tags)
  if (typeof platform === 'string' && /^[a-z][a-z0-9-]{0,15}$/.test(platform)) {
    clean.tags = { platform }
  }
  if (report.contexts) clean.contexts = scrubContexts(fieldsOf(report.contexts))
  return clean
}

function scrubException(exception: unknown): Fields {
  const { type, value, mechanism, stacktrace } = fieldsOf(exception)
  const { frames } = fieldsOf(stacktrace)
  return {
    ...(typeof type === 'string' && { type: ERROR_TYPES.has(type) ? type : 'Error' }),
    ...(value !== undefined && { value: scrubMessage(value) }),
    ...(mechanism !== undefined && { mechanism: scrubMechanism(mechanism) }),
    ...(frames !== undefined && {
      stacktrace: { frames: listOf(frames).filter(isOfCode).map(scrubFrame) },
    }),
  }
}

function scrubMechanism(mechanism: unknown): Fields {
  const clean = only(mechanism, MECHANISM_KEYS)
  for (const key of ['type', 'source']) {
    if (!/^[\w.[\]-]{1,80}$/.test(String(clean[key]))) delete clean[key]
  }
  return clean
}

/**
 * A frame names its file of code; one of the phone's system may name a class or a library instead.
 * What does neither is a line of the error's message that was taken for a frame.
 */
export function isOfCode(frame: unknown): boolean {
  const { filename, module, package: library } = fieldsOf(frame)
  if (module !== undefined || library !== undefined) return true
  return typeof filename === 'string' && isCodeFile(filename)
}

function scrubFrame(frame: unknown): Fields {
  const clean = withLocations(only(frame, FRAME_KEYS))
  if ('package' in clean) {
    const name = typeof clean.package === 'string' ? scrubPackage(clean.package) : undefined
    if (name) clean.package = name
    else delete clean.package
  }
  if (typeof clean.function === 'string') {
    const harmless = /^[\w$.<>[\] ]{0,160}$/.test(clean.function) && !holdsUuid(clean.function)
    if (!harmless) clean.function = '?'
  }
  return clean
}

const scrubImage = (image: unknown): Fields => withLocations(only(image, IMAGE_KEYS))

const scrubContexts = (contexts: Fields): Fields =>
  Object.fromEntries(
    Object.entries(CONTEXT_KEYS)
      .filter(([name]) => contexts[name])
      .map(([name, keys]) => [name, only(contexts[name], keys)]),
  )

function withLocations(fields: Fields): Fields {
  for (const key of LOCATION_KEYS) {
    const location = fields[key]
    if (typeof location === 'string') fields[key] = scrubCodeLocation(location)
  }
  return fields
}

/** The fields of an object; none of anything else. */
const fieldsOf = (value: unknown): Fields =>
  typeof value === 'object' && value !== null ? { ...value } : {}

/** A new record of the listed fields that the value has. */
function only(value: unknown, keys: readonly string[]): Fields {
  const fields = fieldsOf(value)
  const present = keys.filter((key) => Object.hasOwn(fields, key))
  return Object.fromEntries(present.map((key) => [key, fields[key]]))
}

function listOf(value: unknown): unknown[] {
  if (!Array.isArray(value)) throw new TypeError('a list was expected')
  return value
}
