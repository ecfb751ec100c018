/**
 * The name that a client gives itself, as one line of visible text. Otherwise its line breaks and
 * gaps could make it pass for something that Kavro says.
 */
export const clientNameLine = (name: string): string =>
  name
    .replace(/\s+/g, ' ')
    .replace(/[\p{C}\p{Default_Ignorable_Code_Point}\u2800]/gu, '')
    .trim()
