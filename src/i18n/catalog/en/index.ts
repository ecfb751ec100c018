import { account } from './account'
import { activity } from './activity'
import { assistants } from './assistants'
import { budget } from './budget'
import { common } from './common'
import { money } from './money'
import { settings } from './settings'
import { signIn } from './signIn'
import { spaces } from './spaces'
import { startup } from './startup'

/** Every English text of the app; its shape is the shape of all catalogs. */
export const en = {
  ...common,
  ...startup,
  ...money,
  ...budget,
  ...activity,
  ...signIn,
  ...account,
  ...assistants,
  ...spaces,
  ...settings,
} as const
