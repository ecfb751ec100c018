import { coreFigures } from './bench/core'

/** Every bench module; each gives the figures of one part of the app. */
const BENCHES = [coreFigures]

async function bench() {
  const figures = []
  for (const measure of BENCHES) figures.push(...(await measure()))

  for (const { name, ratio, limit } of figures) {
    console.log(`${name} ratio ${ratio.toFixed(1)} limit ${limit}`)
  }
  for (const { times } of figures) console.log(times)

  // A ratio that is no number fails too: then nothing was measured.
  if (!figures.every(({ ratio, limit }) => ratio <= limit)) process.exitCode = 1
}

bench()
