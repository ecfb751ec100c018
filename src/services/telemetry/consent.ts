import { errorText } from '@/platform/errorText'
import { createPlatformKv } from '@/platform/kv'
import { createStore } from '@/platform/store'

type ConsentValue = 'unset' | 'granted' | 'denied'

/** What the user allows to be sent. */
export type TelemetryConsent = {
  /** Whether the stored choices have been read, or a choice was made in this run. */
  loaded: boolean
  /** "unknown" when the stored choice can't be read: then nothing is sent, as it may be a refusal. */
  crash: ConsentValue | 'unknown'
  usage: ConsentValue
}

type ConsentKind = 'crash' | 'usage'

const KEYS = { crash: 'kavro.crash-reports-consent', usage: 'kavro.usage-stats-consent' }

// What follows from a consent.

/** Whether to ask before the app opens. */
export const consentScreenNeeded = ({ loaded, usage }: TelemetryConsent): boolean =>
  loaded && usage === 'unset'

/** Crash reports run unless refused. */
export const crashReportsOn = ({ loaded, crash }: TelemetryConsent): boolean =>
  loaded && crash !== 'denied' && crash !== 'unknown'

/** Usage statistics run only when granted. */
export const usageStatsOn = ({ usage }: TelemetryConsent): boolean => usage === 'granted'

/** Crashes of the system layer carry an installation id, so they need an express yes. */
export const nativeCrashConsent = ({ loaded, crash }: TelemetryConsent): boolean =>
  loaded && crash === 'granted'

/** Whether the consent screen's "allow" may also grant crash reports. */
export const allowCanGrantCrash = ({ loaded }: TelemetryConsent): boolean => loaded

// The consent of this device.

export const telemetryConsent = createStore<TelemetryConsent>(
  { loaded: false, crash: 'unset', usage: 'unset' },
  (a, b) => a.loaded === b.loaded && a.crash === b.crash && a.usage === b.usage,
)
const kv = createPlatformKv()

/** What the user chose in this run; a load that ends later must not undo it. */
const chosen = new Set<ConsentKind>()

/** Reads the choices that earlier runs stored. */
export async function loadTelemetryConsent(): Promise<void> {
  const [crash, usage] = await Promise.all([read('crash', 'unknown'), read('usage', 'unset')])
  const current = telemetryConsent.get()
  telemetryConsent.set({
    loaded: true,
    crash: chosen.has('crash') ? current.crash : crash,
    usage: chosen.has('usage') ? current.usage : usage,
  })
}

/** Sets and stores one consent. */
export function chooseConsent(kind: ConsentKind, granted: boolean): Promise<void> {
  return choose({ [kind]: granted })
}

/** Stores what the consent screen was answered; crash reports stay as they are when left out. */
export function saveConsentChoice(choice: { usage: boolean; crash?: boolean }): Promise<void> {
  return choose(choice)
}

async function choose(choice: { [Kind in ConsentKind]?: boolean }): Promise<void> {
  const next = { ...telemetryConsent.get(), loaded: true }
  const writes: [ConsentKind, ConsentValue][] = []
  for (const kind of ['usage', 'crash'] as const) {
    const granted = choice[kind]
    if (granted === undefined) continue
    next[kind] = granted ? 'granted' : 'denied'
    chosen.add(kind)
    writes.push([kind, next[kind]])
  }
  telemetryConsent.set(next)
  await Promise.all(writes.map(([kind, value]) => write(kind, value)))
}

async function read<Unreadable extends string>(
  kind: ConsentKind,
  unreadable: Unreadable,
): Promise<ConsentValue | Unreadable> {
  try {
    const stored = await kv.get(KEYS[kind])
    return stored === 'granted' || stored === 'denied' ? stored : 'unset'
  } catch (error) {
    console.warn(`[telemetry] чтение согласия не удалось: ${errorText(error)}`)
    return unreadable
  }
}

async function write(kind: ConsentKind, value: ConsentValue): Promise<void> {
  try {
    await kv.set(KEYS[kind], value)
  } catch (error) {
    console.warn(`[telemetry] запись согласия не удалась: ${errorText(error)}`)
  }
}
