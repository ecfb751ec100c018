import {
  contributionCategoryIdParts,
  type DeterministicUuid,
  deterministicIdInput,
  formatDeterministicUuid,
  type IdParts,
  seedCategoryIdParts,
} from './ids'
import {
  CONTRIBUTION_CATEGORY_KEY,
  CONTRIBUTION_CATEGORY_NAME,
  SEED_CATEGORIES,
  type SeedCategory,
  type SeedLocale,
  type SeedNamePair,
} from './seeds'
import { LEGACY_SEED_NAMES, SEED_DESCRIPTIONS, SEED_NAMES } from './seedTexts'

/** A text to its SHA-256 digest in lower-case hexadecimal. */
export type Sha256Hex = (text: string) => Promise<string>

/** Row ids of one scope's seeded categories, each with its key. */
export type SeedIndex = ReadonlyMap<DeterministicUuid, string>

/** The fields of a category that are shown in the reader's language. */
export type NamedCategory = {
  id: string
  type: string
  name: string
  description: string | null
}

/** Texts by language, then by category key. */
type TextTable = Readonly<Record<SeedLocale, Readonly<Record<string, string>>>>

export type CategoryNamesInput = {
  categories: readonly SeedCategory[]
  names: TextTable
  descriptions: TextTable
  contributionName: SeedNamePair
}

export type CategoryNames = {
  /** "type|name" to the key that bears this name; null when two keys do. */
  nameTypeKeys: ReadonlyMap<string, string | null>
  buildSeedIndex(scopeKey: string, sha256: Sha256Hex): Promise<SeedIndex>
  /** The category with its seeded texts in the given language; the user's own texts stay. */
  presentCategory<C extends NamedCategory>(category: C, locale: SeedLocale, index?: SeedIndex): C
}

const LEGACY_PAIRS = new Map<string, readonly SeedNamePair[]>(Object.entries(LEGACY_SEED_NAMES))

/** Recognises seeded categories, whatever language they were seeded in, and translates them. */
export function categoryNamesOf(input: CategoryNamesInput): CategoryNames {
  const namePairs = new Map<string, readonly SeedNamePair[]>()
  const descriptionPairs = new Map<string, SeedNamePair>()
  const nameTypeKeys = new Map<string, string | null>()

  for (const { key, type } of input.categories) {
    const current = pairOf(input.names, key)
    const pairs = [...(current ? [current] : []), ...(LEGACY_PAIRS.get(key) ?? [])]
    namePairs.set(key, pairs)
    for (const name of pairs.flatMap((pair) => [pair.ru, pair.en])) {
      const typed = typedName(type, name)
      const holder = nameTypeKeys.get(typed)
      nameTypeKeys.set(typed, holder === undefined || holder === key ? key : null)
    }
    const description = pairOf(input.descriptions, key)
    if (description) descriptionPairs.set(key, description)
  }
  namePairs.set(CONTRIBUTION_CATEGORY_KEY, [input.contributionName])

  async function buildSeedIndex(scopeKey: string, sha256: Sha256Hex): Promise<SeedIndex> {
    const idOf = async (parts: IdParts) =>
      formatDeterministicUuid(await sha256(deterministicIdInput(parts)))
    const index = new Map<DeterministicUuid, string>()
    for (const { key } of input.categories) {
      index.set(await idOf(seedCategoryIdParts(scopeKey, key)), key)
    }
    index.set(await idOf(contributionCategoryIdParts(scopeKey)), CONTRIBUTION_CATEGORY_KEY)
    return index
  }

  function presentCategory<C extends NamedCategory>(
    category: C,
    locale: SeedLocale,
    index?: SeedIndex,
  ): C {
    const key = index?.get(category.id) ?? nameTypeKeys.get(typedName(category.type, category.name))
    if (!key) return category
    const name = translated(category.name, namePairs.get(key) ?? [], locale)
    const descriptions = descriptionPairs.get(key)
    const description =
      category.description === null || !descriptions
        ? category.description
        : translated(category.description, [descriptions], locale)
    if (name === category.name && description === category.description) return category
    return { ...category, name, description }
  }

  return { nameTypeKeys, buildSeedIndex, presentCategory }
}

function typedName(type: string, name: string): string {
  return `${type}|${name}`
}

function pairOf(table: TextTable, key: string): SeedNamePair | null {
  const ru = table.ru[key]
  const en = table.en[key]
  return ru === undefined || en === undefined ? null : { ru, en }
}

/** The text in the asked language when one of the pairs holds it, else the text itself. */
function translated(text: string, pairs: readonly SeedNamePair[], locale: SeedLocale): string {
  const pair = pairs.find(({ ru, en }) => ru === text || en === text)
  return pair ? pair[locale] : text
}

export const {
  nameTypeKeys: SEED_NAME_TYPE_KEYS,
  buildSeedIndex,
  presentCategory,
} = categoryNamesOf({
  categories: SEED_CATEGORIES,
  names: SEED_NAMES,
  descriptions: SEED_DESCRIPTIONS,
  contributionName: CONTRIBUTION_CATEGORY_NAME,
})
