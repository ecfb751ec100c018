import { type EventProps, forbidden, isEventName, sanitizeProps } from './events'

/*
 * What an analytics client adds to every event by itself. Its identifiers may look like anything,
 * its version numbers like numbers; all else must pass as a harmless text.
 */
const ID_PROPS = ['distinct_id', '$session_id', '$window_id', '$insert_id', 'token']
const VERSION_PROPS = [
  '$lib_version',
  '$os_version',
  '$browser_version',
  '$app_version',
  '$app_build',
]
const CLIENT_PROPS = [
  ...ID_PROPS,
  ...VERSION_PROPS,
  '$lib',
  '$os',
  '$os_name',
  '$browser',
  '$device_type',
  '$device_manufacturer',
  '$device_model',
  '$is_emulator',
  '$time',
  '$process_person_profile',
  '$geoip_disable',
]

type AnalyticsEvent = {
  event?: unknown
  properties?: EventProps
  /** What the client would note about the person; never sent. */
  $set?: unknown
  $set_once?: unknown
}

/** The last filter before an analytics client sends an event; null drops it. */
export function scrubPosthogEvent<Event extends AnalyticsEvent>(
  event: Event | null | undefined,
): Omit<Event, '$set' | '$set_once'> | null {
  const name = isEventName(event?.event) ? event.event : ''
  const given = Object.entries(event?.properties ?? {})
  const own = given.filter(([prop]) => !CLIENT_PROPS.includes(prop))
  const catalogProps = sanitizeProps(name, Object.fromEntries(own))
  if (!event || !catalogProps) return null

  const clientProps = given.filter(
    ([prop, value]) => CLIENT_PROPS.includes(prop) && clientPropPasses(prop, value),
  )
  const { $set, $set_once, ...rest } = event
  return { ...rest, properties: { ...Object.fromEntries(clientProps), ...catalogProps } }
}

function clientPropPasses(name: string, value: unknown): boolean {
  if (typeof value === 'boolean') return true
  if (typeof value === 'number') return name === '$time'
  if (typeof value !== 'string') return false
  if (ID_PROPS.includes(name)) return true
  if (VERSION_PROPS.includes(name) && /^\d[\d.]{0,19}$/.test(value)) return true
  return !forbidden(value)
}
