import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { darkTheme, lightTheme } from '@/ui/theme/tokens'
import { WEB_FONT_FACES } from '@/ui/theme/webFonts'

it('gives the page the fonts and colours of the app, so that its first frame fits', () => {
  const page = readFileSync('public/index.html', 'utf8')
  for (const { family, weight, src } of WEB_FONT_FACES) {
    expect(page).toContain(
      `font-family: "${family}"; font-weight: ${weight}; font-display: swap; src: url("${src}")`,
    )
  }
  const backgrounds = [...page.matchAll(/(?:background: |theme-color" content=")(#\w+)/g)]
  const { background: light } = lightTheme
  const { background: dark } = darkTheme
  expect(backgrounds.map(([, color]) => color)).toEqual([light, dark, light, dark, dark])
  const bars = [...page.matchAll(/scrollbar-color: (#\w+) transparent/g)]
  const [lightBar, darkBar] = [lightTheme.inputBorder, darkTheme.inputBorder]
  expect(bars.map(([, color]) => color)).toEqual([lightBar, darkBar, darkBar])
})
