import type { en } from './en'

/*
 * The catalog's keys and placeholders as types. The tree is flattened once into a record from key
 * to text; the placeholders of a text are read only where a call names it. This costs the compiler
 * a fraction of what the message library's own typing does.
 */

type Entry<Tree, Path extends string = ''> = {
  [Name in keyof Tree & string]: Tree[Name] extends string | readonly string[]
    ? { key: `${Path}${Name}`; text: Tree[Name] }
    : Entry<Tree[Name], `${Path}${Name}.`>
}[keyof Tree & string]

type AnyEntry = Entry<typeof en>
type TextEntry = Extract<AnyEntry, { text: string }>

/** Plural forms are asked for by their stem, which always takes a count. */
type Texts = {
  [E in TextEntry as E['key'] extends `${infer Stem}_${'one' | 'other'}`
    ? Stem
    : E['key']]: E['key'] extends `${string}_${'one' | 'other'}`
    ? `{{count}}${E['text']}`
    : E['text']
}

type Placeholder<Text> = Text extends `${string}{{${infer Name}}}${infer Rest}`
  ? Name | Placeholder<Rest>
  : never

/** The key of a text: its path in the catalog, without a plural suffix. */
export type MessageKey = keyof Texts

/** The key of a list of texts. */
export type ListKey = Exclude<AnyEntry, TextEntry>['key']

/** The keys of texts without placeholders, for tables and components that take a key. */
export type PlainMessageKey = {
  [Key in MessageKey]: [Placeholder<Texts[Key]>] extends [never] ? Key : never
}[MessageKey]

/** What a text needs besides its key: a value for each of its placeholders, or nothing. */
export type MessageValues<Key extends MessageKey> = [Placeholder<Texts[Key]>] extends [never]
  ? []
  : [values: { [Name in Placeholder<Texts[Key]>]: Name extends 'count' ? number : string | number }]
