/*
 * Shows a text with a button that copies or shares it, and tells beside the button how that went.
 */
import { useState } from 'react'
import { useTranslation } from '@/i18n'
import { COPY_ACTION, copyText } from '@/platform/copyText'
import { AppText, Button, LiveRegion } from '@/ui'
import { Box, Row } from '@/ui/layer'

/**
 * Both constants follow the same test, so a button that offers to share never reports a copy.
 */
const LABEL = COPY_ACTION === 'copy' ? 'mcp.settings.copy' : 'mcp.settings.share'
const DONE = COPY_ACTION === 'copy' ? 'mcp.settings.copied' : 'mcp.settings.shared'

/** A text that the user takes elsewhere, by hand or by its button. */
export function Copyable({ testID, text }: { testID: string; text: string }) {
  const { t } = useTranslation()
  // Null until the first attempt has settled. A later press leaves the old message up until its
  // own result is in. The live region is mounted from the start, since screen readers announce
  // changes inside a region more reliably than one that appears with its text.
  const [outcome, setOutcome] = useState<'ok' | 'failed' | null>(null)
  return (
    <Box gap="$sm">
      <Box bg="$surfaceAlt" borderRadius="$control" p="$md">
        <AppText testID={testID} family="$mono" size="$bodyS" userSelect="text">
          {text}
        </AppText>
      </Box>
      <Row alignItems="center" gap="$md">
        <Button
          testID={`${testID}-copy`}
          variant="tonal"
          onPress={async () => setOutcome((await copyText(text)) ? 'ok' : 'failed')}
        >
          {t(LABEL)}
        </Button>
        <LiveRegion flex={1}>
          {outcome && (
            <AppText testID={`${testID}-copy-${outcome}`} size="$bodyS" color="$textSecondary">
              {t(outcome === 'ok' ? DONE : 'mcp.settings.copyFailed')}
            </AppText>
          )}
        </LiveRegion>
      </Row>
    </Box>
  )
}
