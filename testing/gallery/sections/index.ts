import type { Section } from '../Gallery'
import { accounts } from './accounts'
import { basics } from './basics'
import { choices } from './choices'
import { display } from './display'
import { entry } from './entry'
import { formRows } from './formRows'
import { frames } from './frames'
import { layers } from './layers'
import { lists } from './lists'
import { quickChecks } from './quickChecks'
import { scope } from './scope'

/** Everything the gallery shows, in its order. */
export const SECTIONS: readonly Section[] = [
  ...basics,
  ...entry,
  ...display,
  ...frames,
  ...choices,
  ...formRows,
  ...lists,
  ...layers,
  ...scope,
  ...quickChecks,
  ...accounts,
]
