/** One measured claim: how many times as long as its yardstick something takes, and may take. */
export type Figure = { name: string; ratio: number; limit: number; times: string }

type Task = {
  name: string
  run: () => unknown
  /** Goes before each run, and is not measured. */
  prepare?: () => unknown
  /** Goes after each run, and is not measured. */
  finish?: () => unknown
  /** Tells what is measured, where that isn't the time of the run. */
  resultMs?: () => Promise<number>
}

/**
 * Measures tasks against a yardstick. All of them take turns, so that a busy machine slows them
 * alike and the ratios stay steady.
 */
export async function measureAgainst(
  yardstick: Task,
  tasks: readonly (Task & { limit: number })[],
  rounds = 31,
): Promise<Figure[]> {
  const base = timer(yardstick)
  const timers = tasks.map((task) => ({ ...task, ...timer(task) }))
  for (let round = 0; round < rounds; round += 1) {
    await base.takeTurn()
    for (const { takeTurn } of timers) await takeTurn()
  }
  return timers.map(({ name, limit, turns }) =>
    figureOf({ name, limit, turns }, { name: yardstick.name, turns: base.turns }),
  )
}

/** Measurements in milliseconds of what is always the same. */
type Measured = { name: string; turns: readonly number[] }

export function figureOf(
  { name, limit, turns }: Measured & { limit: number },
  yardstick: Measured,
): Figure {
  const [ms, baseMs] = [median(turns), median(yardstick.turns)]
  return {
    name,
    ratio: ms / baseMs,
    limit,
    times: `${name} ${ms.toFixed(2)} ms, ${yardstick.name} ${baseMs.toFixed(2)} ms`,
  }
}

const median = (turns: readonly number[]): number =>
  [...turns].sort((a, b) => a - b)[Math.floor(turns.length / 2)] ?? 0

function timer({ run, prepare, finish, resultMs }: Task) {
  const turns: number[] = []
  return {
    turns,
    async takeTurn() {
      await prepare?.()
      const start = performance.now()
      await run()
      const runMs = performance.now() - start
      turns.push(resultMs ? await resultMs() : runMs)
      await finish?.()
    },
  }
}
