import { importWithApp } from '../testing/appModule'

async function bench() {
  const figures = []
  const { BENCHES } = await importWithApp<typeof import('./bench/all')>('./scripts/bench/all.ts')
  for (const measure of BENCHES) figures.push(...(await measure()))

  for (const { name, ratio, limit } of figures) {
    console.log(`${name} ratio ${ratio.toFixed(1)} limit ${limit}`)
  }
  for (const { times } of figures) console.log(times)

  // A ratio that is no number fails too: then nothing was measured.
  if (!figures.every(({ ratio, limit }) => ratio <= limit)) process.exitCode = 1
}

bench()
