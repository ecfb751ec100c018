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

/** Every Russian text of the app. */
export const ru = {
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
}
