import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { darkTheme, lightTheme } from '@/ui/tokens'
import { webFontFaceCss } from '@/ui/webFonts'

it('gives the page the fonts and backgrounds of the app, so that its first frame fits', () => {
  const page = readFileSync('public/index.html', 'utf8')
  expect(page).toContain(webFontFaceCss())
  const backgrounds = [...page.matchAll(/(?:background: |theme-color" content=")(#\w+)/g)]
  const { background: light } = lightTheme
  const { background: dark } = darkTheme
  expect(backgrounds.map(([, color]) => color)).toEqual([light, dark, light, dark, dark])
})
