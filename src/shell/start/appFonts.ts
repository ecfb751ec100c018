import { useFonts } from 'expo-font'
import { useEffect, useState } from 'react'

/** How long the first screen waits for its fonts. */
const FONTS_LIMIT_MS = 5000

const FACES = {
  SpaceGrotesk_400Regular: require('../../../public/fonts/SpaceGrotesk_400Regular_Text.ttf'),
  SpaceGrotesk_500Medium: require('../../../public/fonts/SpaceGrotesk_500Medium_Text.ttf'),
  SpaceGrotesk_600SemiBold: require('../../../public/fonts/SpaceGrotesk_600SemiBold_Text.ttf'),
  SpaceGroteskTabular_400Regular: require('../../../public/fonts/SpaceGrotesk_400Regular_Tabular.ttf'),
  SpaceGroteskTabular_500Medium: require('../../../public/fonts/SpaceGrotesk_500Medium_Tabular.ttf'),
  SpaceGroteskTabular_600SemiBold: require('../../../public/fonts/SpaceGrotesk_600SemiBold_Tabular.ttf'),
}

/** Whether the fonts are there, or no longer waited for. */
export function useFontsSettled(): boolean {
  const [loaded, error] = useFonts(FACES)
  const [late, setLate] = useState(false)
  const loading = !loaded && !error

  useEffect(() => {
    if (!loading) return
    const timer = setTimeout(() => {
      console.warn(`[fonts] load timeout ${FONTS_LIMIT_MS}ms, fallback to system font`)
      setLate(true)
    }, FONTS_LIMIT_MS)
    return () => clearTimeout(timer)
  }, [loading])

  useEffect(() => {
    if (error) console.warn('[fonts] load error, fallback to system font', error)
  }, [error])

  return !loading || late
}
