/**
 * A user's text, cleaned and shortened for a tool's answer. Only the service calls it: phones may
 * lack the segmenter and these patterns, so both are made inside and never when the app loads.
 */
export function mcpUserText(text: string, maxLength: number): string {
  const invisible = /(?![\u200c\u200d])\p{Cf}/gu
  const breaks = /[\p{Cc}\p{Zl}\p{Zp}]+/gu
  const clean = text.replace(invisible, '').replace(breaks, ' ').trim()
  if (codePoints(clean) <= maxLength) return clean

  let kept = ''
  let length = 0
  for (const { segment } of new Intl.Segmenter().segment(clean)) {
    length += codePoints(segment)
    if (length > maxLength - 1) break
    kept += segment
  }
  return `${kept}…`
}

function codePoints(text: string): number {
  return [...text].length
}
