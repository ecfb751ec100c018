import { choices } from './choices'
import { formRows } from './formRows'
import { layers } from './layers'
import { lists } from './lists'
import { scope } from './scope'

/** What forms, lists and layers are made of. */
export const sections = [...choices, ...formRows, ...lists, ...layers, ...scope]
