import { activityFigures } from './activity'
import { coreFigures } from './core'
import { dataFigures } from './data'
import { openingFigures } from './opening'
import { recurringFigures } from './recurring'
import { syncFigures } from './sync'
import { tabFigures } from './tabs'
import { verdictFigures } from './verdict'

/** Every bench module; each gives the figures of one part of the app. */
export const BENCHES = [
  coreFigures,
  dataFigures,
  recurringFigures,
  verdictFigures,
  openingFigures,
  activityFigures,
  tabFigures,
  syncFigures,
]
