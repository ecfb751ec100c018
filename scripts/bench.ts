import { runnerImport } from 'vite'
import config from '../vitest.config.mts'

async function bench() {
  const figures = []
  for (const measure of await loadBenches()) figures.push(...(await measure()))

  for (const { name, ratio, limit } of figures) {
    console.log(`${name} ratio ${ratio.toFixed(1)} limit ${limit}`)
  }
  for (const { times } of figures) console.log(times)

  // A ratio that is no number fails too: then nothing was measured.
  if (!figures.every(({ ratio, limit }) => ratio <= limit)) process.exitCode = 1
}

/** The app's modules are found as in its tests, with Node's twins of the platform files. */
async function loadBenches() {
  const { module } = await runnerImport<typeof import('./bench/all')>('./scripts/bench/all.ts', {
    resolve: config.resolve,
    define: config.define,
    environments: { inline: { resolve: { noExternal: config.test?.server?.deps?.inline } } },
  })
  return module.BENCHES
}

bench()
