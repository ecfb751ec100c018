import type { Load } from '@/data/live/load'
import { QueryState } from '../states/QueryState'
import { Card } from './Card'

/** Says why a screen that shows all the rest has to do without something. */
export function MissingPart({ load }: { load: Load<unknown> }) {
  if (load.status !== 'failed' && load.status !== 'stuck') return null
  return (
    <Card>
      <QueryState state={load} />
    </Card>
  )
}
