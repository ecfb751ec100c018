import type { ReactNode } from 'react'
import { Card, SectionHeader } from '@/ui'
import { Box } from '@/ui/layer'
import { useWebDense } from '@/ui/theme/wide'

/** A titled group of settings: a card of its own, or in the wide layout a part of one. */
export function SettingsSection({ title, children }: { title: string; children: ReactNode }) {
  const dense = useWebDense()
  return (
    <Box gap={dense ? '$md' : '$sm'}>
      <SectionHeader title={title} />
      {dense ? children : <Card gap="$lg">{children}</Card>}
    </Box>
  )
}
