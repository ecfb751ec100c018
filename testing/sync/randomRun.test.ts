import { expect, test, vi } from 'vitest'
import { startService } from '../service/server'
import { chanceFrom } from './chance'
import { openHousehold } from './randomHousehold'

/*
 * Three devices of two people who share a budget live through chance events. Now and then all goes
 * well for a moment; by then every device must hold what the service has for its user, and the
 * service what people did and what their repeats owed, but for writes whose refusal something has
 * provoked. For another run: KAVRO_SEED=7 KAVRO_STEPS=5000 npx vitest run testing/sync/randomRun
 */

const SEED = Number(process.env.KAVRO_SEED ?? 1)
const STEPS = Number(process.env.KAVRO_STEPS ?? 120)
const STEPS_TO_CALM = 40

vi.setConfig({ testTimeout: 180_000 + STEPS * 2000 })

test(`${STEPS} chance events, seed ${SEED}`, async () => {
  const service = await startService({ rateDays: 1 })
  const household = await openHousehold(service, chanceFrom(SEED))
  const steps: string[] = []
  try {
    for (let step = 1; step <= STEPS; step += 1) {
      steps.push(await household.live())
      if (step % STEPS_TO_CALM === 0 || step === STEPS) await household.calm()
    }
  } catch (error) {
    console.error(`seed ${SEED}, after step ${steps.length}: ${steps.slice(-60).join(', ')}`)
    console.error(await household.report())
    throw error
  } finally {
    await household.close()
    await service.close()
  }
  expect(steps).toHaveLength(STEPS)
})
