/*
 * Draws the sections listed in SECTIONS on one scrolling page in a browser. showGallery prepares
 * the document first and mounts the app last, and Gallery then decides which sections to draw. The
 * section modules take the Section type from here while this module takes their list; their
 * imports are type-only, so no import cycle is left at run time.
 */
import type { ReactNode } from 'react'
import { AppRegistry, ScrollView } from 'react-native'
import { SafeAreaProvider } from 'react-native-safe-area-context'
import { i18n } from '@/i18n'
import { Box, KitProvider } from '@/ui/layer'
import { AppText } from '@/ui/text/AppText'
import { webFontFaceCss } from '@/ui/theme/webFonts'
import { SECTIONS } from './sections'

/** One component or family: a heading and its states. */
export interface Section {
  /**
   * Also the React key, the end of the testID and the value the filter compares, so it must be
   * unique across the whole list.
   */
  readonly name: string
  readonly content: ReactNode
}

function Gallery({ section }: { section: string | null }) {
  // Null keeps the whole list; a name must match exactly, and an unknown one leaves the page
  // empty.
  const shown = SECTIONS.filter(({ name }) => section === null || name === section)
  return (
    <ScrollView>
      <Box bg="$background" p="$lg" gap="$xxl" minHeight={844} role="main">
        {shown.map(({ name, content }) => (
          <Box key={name} gap="$md" testID={`section-${name}`}>
            <AppText size="$label" color="$textTertiary">
              {name}
            </AppText>
            {content}
          </Box>
        ))}
      </Box>
    </ScrollView>
  )
}

export async function showGallery(options: {
  scheme: 'light' | 'dark'
  language: 'en' | 'ru'
  section: string | null
}) {
  const style = document.createElement('style')
  style.textContent = webFontFaceCss()
  document.head.append(style)
  document.documentElement.style.colorScheme = options.scheme
  // Awaited before mounting, so that the first render already has its texts in the chosen
  // language.
  await i18n.changeLanguage(options.language)
  AppRegistry.registerComponent('gallery', () => () => (
    <SafeAreaProvider>
      <KitProvider scheme={options.scheme}>
        <Gallery section={options.section} />
      </KitProvider>
    </SafeAreaProvider>
  ))
  AppRegistry.runApplication('gallery', { rootTag: document.getElementById('root') })
}
