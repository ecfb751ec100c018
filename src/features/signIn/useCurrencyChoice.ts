import { useEffect, useState } from 'react'
import { defaultMainCurrency } from '@/core'
import { userSettingsQuery } from '@/data/access/settings'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { deviceCurrency } from '@/data/owner/deviceCurrency'
import { localDataForRegistration } from '@/sync'

/** The main currency of a new account; records that the device brings along leave no choice. */
export function useCurrencyChoice(active: boolean) {
  const settings = useScopedQuery(userSettingsQuery)
  const [chosen, choose] = useState<string | null>(null)
  const [recorded, setRecorded] = useState<string | null>(null)

  useEffect(() => {
    if (!active) return
    let shown = true
    recordedCurrency().then(
      (currency) => {
        if (shown) setRecorded(currency)
      },
      // It is looked up again when it counts.
      () => {},
    )
    return () => {
      shown = false
    }
  }, [active])

  const likely = settings.status === 'ready' ? settings.value[0]?.mainCurrency : null
  const value = chosen ?? defaultMainCurrency(likely ?? deviceCurrency())
  return {
    recorded,
    value,
    choose,
    /** The currency to register with. */
    decide: async (): Promise<string> => (await recordedCurrency()) ?? value,
  }
}

/** What the records on this device are counted in; null when there are none. */
async function recordedCurrency(): Promise<string | null> {
  const { hasLocalData, mainCurrency } = await localDataForRegistration()
  return hasLocalData ? mainCurrency : null
}
