import { textStyles } from '@/ui/theme/tokens'

/**
 * The gallery's own switches, in the address: ?theme=dark&lang=ru&font=1.3&section=buttons.
 * The font scale is a property of the phone's system; here it enlarges the text styles before
 * the kit reads them, which is why the kit is loaded afterwards.
 */
const query = new URLSearchParams(window.location.search)
const scale = Number(query.get('font') ?? 1)

for (const style of Object.values(textStyles)) {
  Object.assign(style, { size: style.size * scale, lineHeight: style.lineHeight * scale })
}

const { showGallery } = await import('./Gallery')
showGallery({
  scheme: query.get('theme') === 'dark' ? 'dark' : 'light',
  language: query.get('lang') === 'ru' ? 'ru' : 'en',
  section: query.get('section'),
})
